import { ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../components/page-header/page-header.component';
import { TabOption } from '../../models/tab-option';
import { InvoicePayment } from '../../pages/billing/invoice-payment';
import { EventBus } from '../../services/events';
import { injectPageStack } from '../../services/navigation/page-stack';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import type { Tab } from '../tabs/tab-options';
import { TabsUtil } from '../tabs/tabs-util';

/** Every feature that the user may use and that has no tab. */
@Component({
  selector: 'page-more',
  imports: [HeaderNavComponent, IonContent, IonIcon, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="More" />
      <nav class="rows" aria-label="More">
        @for (page of pages; track page.title) {
          <button type="button" class="row" (click)="itemSelected(page)">
            <ion-icon class="leading" [name]="page.icon" aria-hidden="true" />
            <span class="text">{{ page.title }}</span>
            <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
          </button>
        }
        <button type="button" class="row" (click)="configureMenu()">
          <ion-icon class="leading" name="zuv-menu" aria-hidden="true" />
          <span class="text">Configure Menu</span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </nav>
    </ion-content>
  `,
})
export class MorePage {
  private readonly tabsUtil = inject(TabsUtil);
  private readonly permissions = inject(GeneralDataService).getPermissions();
  private readonly events = inject(EventBus);
  private readonly payment = inject(InvoicePayment);
  private readonly stack = injectPageStack();
  private readonly content = viewChild.required(IonContent);

  /** A changed tab bar replaces this page, so they never change while it lives. */
  protected readonly pages = this.getPagesForList();

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'More');
    void this.content().scrollToTop(0);
  }

  protected itemSelected(row: Tab): void {
    if (row.title === TabOption.PayMyInvoices) void this.payment.open();
    else if (row.page) void this.stack.open(row.page);
  }

  protected configureMenu(): void {
    void this.stack.open('TabBarConfigPage');
  }

  private getPagesForList(): Tab[] {
    const onTabBar = this.tabsUtil.customTabTitles(this.permissions);
    return this.tabsUtil.getPermissiblePages(this.permissions).filter(({ title }) => !onTabBar.includes(title));
  }
}
