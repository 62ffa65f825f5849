import { ChangeDetectionStrategy, Component, computed, inject, signal, viewChildren } from '@angular/core';
import { IonIcon, IonTabBar } from '@ionic/angular';
import { TabOption } from '../../models/tab-option';
import { InvoicePayment } from '../../pages/billing/invoice-payment';
import { DeviceUtil } from '../../services/device-util';
import { injectEvents } from '../../services/events';
import type { AppEvents } from '../../services/events';
import { Modals, PageStackComponent } from '../../services/navigation/modals';
import type { PageName, ParamsOf } from '../../services/navigation/page-names';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { builder } from './tab-options';
import type { Tab } from './tab-options';
import { TabsUtil } from './tabs-util';

const home: Tab = { page: 'HomePage', title: 'Home', icon: 'zuv-home' };
const more: Tab = { page: 'MorePage', title: 'More', icon: 'zuv-menu' };

/** Gives the page that sent the event time to close. */
const DETAIL_DELAY = 500;

/** The tab bar: Home, the user's three tabs, on tablets the product builder, and More. */
@Component({
  selector: 'page-tabs',
  imports: [IonIcon, IonTabBar, PageStackComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './tabs.page.html',
  styleUrl: './tabs.page.scss',
})
export class TabsPage {
  private readonly generalData = inject(GeneralDataService);
  private readonly device = inject(DeviceUtil);
  private readonly modals = inject(Modals);
  private readonly payment = inject(InvoicePayment);
  private readonly tabsUtil = inject(TabsUtil);
  private readonly events = injectEvents();

  private readonly permissions = this.generalData.getPermissions();
  private readonly tabConfig = this.tabsUtil.customTabs(this.permissions);

  protected readonly tabs = [
    home,
    this.tabConfig[0],
    ...(this.tabsUtil.showsBuilder(this.permissions) ? [builder] : []),
    ...this.tabConfig.slice(1),
    more,
  ];
  /** A tablet has room for the titles beside the icons. */
  protected readonly isTablet = this.device.isTablet();
  protected readonly enableTabs = signal(this.device.isOnline());
  protected readonly selected = signal(home.title);
  /** A tab's pages are made when it is first shown, and stay. */
  private readonly visited = signal<ReadonlySet<string>>(new Set([home.title]));
  protected readonly stacks = computed(() =>
    this.tabs.filter((tab) => this.visited().has(tab.title)).map((tab) => ({ ...tab, page: tab.page as PageName })),
  );
  private readonly stackComponents = viewChildren(PageStackComponent);

  constructor() {
    const { events } = this;
    events.on('enableTabs', () => this.enableTabs.set(true));
    events.on('disableTabs', () => this.enableTabs.set(false));
    events.on('goToHomeTab', () => this.select(home));
    events.on('quoteRequest:continue:shopping', () => this.tapped(home));
    events.on('cart:request:quote', (cartId) => this.openOnMore('BuildQuotePage', { cartId, fromCart: true }));
    this.openDetails('quoteRequest:view:details', 'QuoteRequestDetailsPage', (quoteRequestId) => ({ quoteRequestId }));
    this.openDetails('webOrder:view:details', 'WebOrderDetailPage', (id) => ({ order: { id } }));
    this.openDetails('salesOrder:view:details', 'SalesOrderDetailPage', (id) => ({ order: { id } }));
    this.openDetails('salesQuote:view:details', 'QuoteDetailsPage', (salesQuoteId) => ({ salesQuoteId }));
  }

  /** What stands under the icon: "Repair/Warranty" may take two lines. */
  protected label(tab: Tab): string {
    return (tab.shortTitle ?? tab.title).replace('/', '/\u200b');
  }

  /** What a screen reader says, and who speaks to the device: as the tab reads, and in full. */
  protected name({ shortTitle, title }: Tab): string {
    return shortTitle ? `${shortTitle}, ${title}` : title;
  }

  protected async tapped(tab: Tab): Promise<void> {
    const coversTabs = tab === builder || tab.title === TabOption.PayMyInvoices;
    if (tab.title === this.selected()) await this.componentOf(tab.title)?.now()?.goBack('first');
    else if (coversTabs || (await this.mayLeaveTab())) this.select(tab);
  }

  /** A page of the tab may have to ask first. */
  private async mayLeaveTab(): Promise<boolean> {
    return (await this.componentOf(this.selected())?.now()?.mayGoBack('first')) ?? true;
  }

  private select(tab: Tab): void {
    const previous = this.selected();
    if (tab.title === previous) return;
    if (tab.title === TabOption.PayMyInvoices) {
      // The user stays on the tab before.
      void this.payment.open();
      this.events.publish('tabChanged', tab);
      return;
    }
    if (tab === builder) {
      void this.modals.open(builder.page);
    } else {
      this.visited.update((titles) => new Set([...titles, tab.title]));
      this.selected.set(tab.title);
      void this.leave(previous);
      void this.componentOf(tab.title)?.announce('Enter');
    }
    if (tab.title !== TabOption.MyLists) this.events.publish('tabSwitchedFromMyLists');
    this.events.publish('tabChanged', tab === more ? undefined : tab);
  }

  /** A tab that is left goes back to its first page. */
  private async leave(title: string): Promise<void> {
    await (await this.stackOf(title))?.closeToRoot();
    // Going back told the first page that it is shown, but its tab is hidden.
    if (this.selected() !== title) await this.componentOf(title)?.announce('Leave');
  }

  private openDetails<Topic extends keyof AppEvents, Name extends PageName>(
    topic: Topic,
    page: Name,
    params: (id: AppEvents[Topic]) => ParamsOf<Name>,
  ): void {
    let opening: ReturnType<typeof setTimeout> | undefined;
    this.events.on(topic, (id) => {
      clearTimeout(opening); // two quick taps open one page
      opening = setTimeout(() => this.openInSight(page, params(id)), DETAIL_DELAY);
    });
  }

  /** Where the cart or a filter covers the tabs, the page opens there: Back leads to what the user was doing. */
  private async openInSight<Name extends PageName>(page: Name, params: ParamsOf<Name>): Promise<void> {
    const front = this.modals.front();
    if (!front?.isModal) return this.openOnMore(page, params);
    const stack = await front.stack();
    await stack.open<Name>(page, params);
  }

  private async openOnMore<Name extends PageName>(page: Name, params: ParamsOf<Name>): Promise<void> {
    if (this.selected() !== more.title && !(await this.mayLeaveTab())) return;
    this.select(more);
    await (await this.stackOf(more.title))?.open<Name>(page, params);
  }

  private async stackOf(title: string) {
    // A tab that is selected for the first time has its stack after the next rendering.
    if (!this.componentOf(title)) await new Promise((rendered) => setTimeout(rendered));
    return this.componentOf(title)?.stack();
  }

  private componentOf(title: string): PageStackComponent | undefined {
    return this.stackComponents()[this.stacks().findIndex((stack) => stack.title === title)];
  }
}
