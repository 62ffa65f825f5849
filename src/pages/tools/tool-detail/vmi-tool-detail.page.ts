/*
 * Shows one tool with its status and a list of its details, and lets the user edit it. The page
 * works on its own copy of the tool, which starts from the input and is replaced after an edit or
 * a reread. The detail items are computed from that copy, so setting it is enough to refresh the
 * whole page. A reread follows an edit, and also the news that a change was saved late.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { accordionItems } from '../../../models/accordion-item';
import type { AccordionItem } from '../../../models/accordion-item';
import type { AccountSummary } from '../../../models/account-summary';
import { StringUtil } from '../../../models/string-util';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { showAnew } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { shownDay } from '../../stock-work/tool-records';
import type { VmiTool, VmiToolCatalog } from '../../stock-work/tool-records';
import { VmiAccounts } from '../../vmi/vmi-accounts';
import { ToolRequests } from '../tool-requests';
import { ToolSummaryComponent } from '../tool-summary.component';

/** All about one tool. */
@Component({
  selector: 'page-vmi-tool-detail',
  imports: [AccordionListComponent, HeaderNavComponent, IonContent, IonIcon, PageHeaderComponent, ToolSummaryComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let tool = shown();
    <header-nav />
    <ion-content>
      <page-header headerText="Tool Details" />
      <div class="row">
        <tool-summary class="text" [tool]="tool" />
        <span class="side">
          <button type="button" aria-label="Edit tool" (click)="editButtonClicked()">
            <ion-icon name="zuv-edit" aria-hidden="true" />
          </button>
          <span class="status" [class.good]="tool.isActive" [class.error]="!tool.isActive">
            {{ tool.isActive ? 'Active' : 'Inactive' }}
          </span>
        </span>
      </div>
      <page-header isMidPageHeader headerText="Item Details" />
      <accordion-list accordionTitle="TOOL INFORMATION" [accordionItems]="toolInformationItems()" />
    </ion-content>
  `,
  styles: `
    .side {
      display: grid;
      flex: none;
      justify-items: end;
      gap: 4px;
    }
    button {
      display: grid;
      place-items: center;
      width: 48px;
      height: 48px;
      margin: -4px -8px 0 0;
      border: 0;
      background: none;
      color: var(--zuv-theme);
      font-size: 24px;
    }
  `,
})
export class VmiToolDetailPage {
  readonly account = input.required<AccountSummary>();
  readonly catalog = input.required<VmiToolCatalog>();
  readonly tool = input.required<VmiTool>();

  private readonly accounts = inject(VmiAccounts);
  private readonly events = injectEvents();
  private readonly messages = inject(Messages);
  private readonly requests = inject(ToolRequests);
  private readonly stack = injectPageStack();

  /**
   * Writable, unlike the input, so an edited tool can be shown without the page being opened anew.
   * If the input itself changes, that value takes over again.
   */
  protected readonly shown = linkedSignal(() => this.tool());
  protected readonly toolInformationItems = computed(() => this.informationOf(this.shown()));

  constructor() {
    // ToolRequests publishes this when a change to a tool or a catalog turns out to have been
    // saved late. The event does not say which one, so the page reads its tool again in any case.
    this.events.on('tools:changed:late', () => void this.readAgain());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Detail');
  }

  protected async editButtonClicked(): Promise<void> {
    // Passes the tool as it is shown now and not the input, so that a second edit starts from the
    // result of the first.
    const params = { account: this.account(), catalog: this.catalog(), tool: this.shown() };
    const updated = await this.stack.openModal('VmiAddToolPage', params);
    // Without a tool in the answer nothing was edited, and the page stays as it is.
    if (!updated) return;
    // Must come before the reread. The user sees the new values at once, and readAgain takes the
    // ids it asks for from the shown tool.
    this.shown.set(updated);
    await this.messages.whileLoading('Loading tool…', () => this.readAgain());
  }

  private readAgain(): Promise<void> {
    // The ids are read once at the start, so the request asks for the tool that was shown when the
    // reread began, even if another is set in the meantime.
    const { toolCatalogId, toolId } = this.shown();
    // showAnew gets the signal itself along with the request, so the result can go straight into
    // the page's copy.
    return showAnew(this.shown, () => this.requests.getToolDetails(this.account(), toolCatalogId, toolId));
  }

  /**
   * Account number and customer name are taken from the catalog, since the page shows the tool in
   * that context; everything else comes from the tool. The labels serve as the keys of the items
   * and are what the user reads.
   */
  private informationOf(tool: VmiTool): AccordionItem[] {
    const { accountNo, customerName } = this.catalog();
    const items = accordionItems({
      'Asset #': tool.assetNumber,
      Status: tool.isActive ? 'Active' : 'Inactive',
      Available: tool.isAvailable ? 'Yes' : 'No',
      'Maintenance Due Date': shownDay(tool.maintenanceDueDate),
      'Last Service Date': shownDay(tool.lastServiceDate),
      'Last Checked Out By': tool.lastCheckOutBy,
      'Last Check-in Date': shownDay(tool.lastCheckInDate),
      'Last Checkout Date': shownDay(tool.lastCheckOutDate),
      'Estimated Return Date': shownDay(tool.estimatedReturnDate),
      'Maintenance Check-in Date': shownDay(tool.maintCheckInDate),
      'Maintenance Checkout Date': shownDay(tool.maintCheckOutDate),
      'Catalog Number': tool.catalogNumber,
      'Account #': this.accounts.shownNumber(accountNo),
      'Customer Name': customerName,
    });
    // Each value goes through the common display format and is made a string, so missing ones are
    // dealt with in one place. The status item also gets a colour class, and it is found by its
    // label: renaming 'Status' above without changing it here would lose the colour.
    return items.map((item) => ({
      ...item,
      value: String(StringUtil.formatValueDisplay(item.value)),
      ...(item.key === 'Status' && { classes: tool.isActive ? 'secondary' : 'danger' }),
    }));
  }
}
