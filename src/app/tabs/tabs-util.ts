import { Injectable, inject } from '@angular/core';
import type { Permission, Permissions } from '../../models/general-data';
import { TabOption } from '../../models/tab-option';
import { DeviceUtil } from '../../services/device-util';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { shownTitles } from './tab-choice';
import { getPageWrapperFromTabTitle, tabOptions } from './tab-options';
import type { Tab } from './tab-options';

/** The permission that an option needs; one that is not listed is open to everyone. */
const neededPermission: Record<string, Permission> = {
  [TabOption.Orders]: 'showOrdersAndInvoices',
  [TabOption.Invoices]: 'showOrdersAndInvoices',
  [TabOption.CreditMemos]: 'showCreditMemos',
  [TabOption.Jobs]: 'showJobs',
  [TabOption.Statements]: 'showStatements',
  [TabOption.RepairWarranty]: 'allowRepairWarranty',
  [TabOption.Discussions]: 'allowDiscussions',
  [TabOption.PayMyInvoices]: 'allowBilltrustSso',
  [TabOption.VMI]: 'isVmiEnabled',
};

/** Which options the user has, and which of them stand on the tab bar. */
@Injectable({ providedIn: 'root' })
export class TabsUtil {
  private readonly generalData = inject(GeneralDataService);
  private readonly device = inject(DeviceUtil);

  getPermissiblePages(permissions: Permissions): Tab[] {
    return tabOptions.filter(({ title }) => {
      const permission = neededPermission[title];
      if (permission && !permissions[permission]) return false;
      return title !== TabOption.VMI || this.hasVmiAccounts();
    });
  }

  /** The titles of the three tabs that the user chose, or may see in their place. */
  customTabTitles(permissions: Permissions): string[] {
    const titles = this.getPermissiblePages(permissions).map(({ title }) => title);
    return shownTitles(this.generalData.getContact(), titles);
  }

  customTabs(permissions: Permissions): Tab[] {
    return this.customTabTitles(permissions).map((title) => getPageWrapperFromTabTitle(title)!);
  }

  /** Whether the product builder has its place after the first of the user's tabs. */
  showsBuilder(permissions: Permissions): boolean {
    return this.device.isTablet() && !!permissions.allowProductBuilder;
  }

  private hasVmiAccounts(): boolean {
    return !!this.generalData.getVmiAccounts()?.length && this.generalData.getPermissibleVmiAccounts().length > 0;
  }
}
