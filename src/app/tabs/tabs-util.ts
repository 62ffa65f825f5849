import { Injectable, inject } from '@angular/core';
import type { Permission, Permissions } from '../../models/general-data';
import { TabOption } from '../../models/tab-option';
import { GeneralDataService } from '../../services/general-data.service';
import { DeviceUtil } from '../../services/device-util';
import { PageCode } from '../../services/page-code';
import { builder, defaultTabs, getPageWrapperFromTabTitle, tabOptions } from './tab-options';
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

/** The options that do nothing at all for a user without the permission. */
const useless: string[] = [TabOption.VMI, TabOption.PayMyInvoices];

/** Which options the user has, and which of them stand on the tab bar. */
@Injectable({ providedIn: 'root' })
export class TabsUtil {
  private readonly generalData = inject(GeneralDataService);
  private readonly code = inject(PageCode);
  private readonly device = inject(DeviceUtil);

  /** The options whose feature exists; one has no page, but leads out of the application. */
  readonly builtOptions = tabOptions.filter(
    (option) => option.title === TabOption.PayMyInvoices || this.code.has(option.page),
  );

  getPermissiblePages(permissions: Permissions): Tab[] {
    return this.builtOptions.filter(({ title }) => {
      const permission = neededPermission[title];
      if (permission && !permissions[permission]) return false;
      return title !== TabOption.VMI || this.hasVmiAccounts();
    });
  }

  /** The titles of the three tabs that the user chose; the default ones unless all three can be shown. */
  customTabTitles(permissions: Permissions): string[] {
    const contact = this.generalData.getContact();
    const chosen = [contact.Mobile_Tab_1__c, contact.Mobile_Tab_2__c, contact.Mobile_Tab_3__c].filter(
      (title): title is string =>
        !!title &&
        this.builtOptions.some((option) => option.title === title) &&
        (!useless.includes(title) || this.getPermissiblePages(permissions).some((option) => option.title === title)),
    );
    return chosen.length < 3 ? defaultTabs : chosen;
  }

  customTabs(permissions: Permissions): Tab[] {
    return this.customTabTitles(permissions).map((title) => getPageWrapperFromTabTitle(title)!);
  }

  /** Whether the product builder has its place after the first of the user's tabs. */
  showsBuilder(permissions: Permissions): boolean {
    return this.device.isTablet() && !!permissions.allowProductBuilder && this.code.has(builder.page);
  }

  private hasVmiAccounts(): boolean {
    return !!this.generalData.getVmiAccounts()?.length && this.generalData.getPermissibleVmiAccounts().length > 0;
  }
}
