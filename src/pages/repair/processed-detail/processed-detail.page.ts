/*
 * Shows what was offered for a repair and lets the user take one of the options to checkout. The
 * quote is loaded by its id into a signal, from which the amounts and both information lists are
 * computed. The user's choice is kept apart from it in the draft, which checkout hands to the
 * address page. When an order changes, the quote is read again in the background and replaces the
 * shown one only if it has been ordered.
 */
import { ChangeDetectionStrategy, Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { OrderStepComponent } from '../../../components/order-step/order-step.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectDetailLoader } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { orNothing } from '../../../services/request-time';
import type { QuoteLineItem } from '../../quotes/quote';
import { quoteInformation, shippingInformation } from '../../quotes/quote-information';
import { OrderSummaryComponent } from '../../shipping/order-summary.component';
import { quoteAmounts } from '../repair-amounts';
import { RepairOrderDraft } from '../repair-drafts';
import { RepairOptionComponent } from '../repair-option.component';
import { injectRepairPicture } from '../repair-picture';
import { RepairProductComponent } from '../repair-product.component';
import type { RepairQuote } from '../repair-records';
import { RepairRequests } from '../repair-requests';

/** What the branch offers for a broken thing. What the user enters to order it lives as long as this page. */
@Component({
  selector: 'page-repair-warranty-processed-quote-detail',
  imports: [
    AccordionListComponent,
    HeaderNavComponent,
    OrderStepComponent,
    OrderSummaryComponent,
    PageHeaderComponent,
    RepairOptionComponent,
    RepairProductComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './processed-detail.page.html',
  styleUrl: './processed-detail.page.scss',
})
export class RepairWarrantyProcessedQuoteDetailPage implements OnInit {
  readonly quoteId = input.required<string>();

  private readonly events = injectEvents();
  private readonly findPicture = injectRepairPicture();
  private readonly generalData = inject(GeneralDataService);
  private readonly loadOrLeave = injectDetailLoader();
  private readonly messages = inject(Messages);
  private readonly requests = inject(RepairRequests);
  private readonly stack = injectPageStack();

  /**
   * Starts without details: `load` adds the quote and a click adds the option. Until that click,
   * `checkout` goes no further than its alert.
   */
  protected readonly draft = new RepairOrderDraft();
  protected readonly permissions = this.generalData.getPermissions();
  protected readonly quote = signal<RepairQuote | undefined>(undefined);
  protected readonly picture = signal<string | undefined>(undefined);
  /**
   * An option that was ordered wins over the one chosen in the draft. A price of 200 with an
   * ordered tax of 16 gives a total of 216; without that tax the total is 200 and the tax reads
   * "Calculated at Checkout". With no option at all, price and total are undefined. The `?? {}`
   * lets this run before the quote has arrived.
   */
  protected readonly amounts = computed(() => {
    const { orderedOption, orderedTax } = this.quote() ?? {};
    const price = (orderedOption ?? this.draft.details().option)?.extPrice;
    return quoteAmounts(price, orderedTax);
  });
  /**
   * May be read only once the quote is set, since `placedBy` of undefined would throw. Declaring
   * it earlier does no harm, because a computed does nothing until its first read. The same goes
   * for the shipping items below.
   */
  protected readonly quoteInformationItems = computed(() => quoteInformation(this.quote()!, this.quote()!.placedBy));
  protected readonly shippingInformationItems = computed(() =>
    shippingInformation(this.quote()!, this.generalData.getStateLabel()),
  );

  constructor() {
    this.events.on('webOrder:changed', () => void this.readAgain());
  }

  ngOnInit(): void {
    void this.load();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Repair Warranty Processed Quote Detail');
  }

  protected optionClicked(option: QuoteLineItem): void {
    // The tax was worked out for the option chosen before, so it is cleared in the same change;
    // otherwise the new price would be added to the old option's tax.
    this.draft.change({ option, tax: undefined });
  }

  protected async checkout(): Promise<void> {
    if (this.draft.details().option) await this.stack.open('RepairWarrantyAddressPage', { draft: this.draft });
    else await this.messages.alert({ message: 'Please select one of the available options.' });
  }

  /** It may have been ordered; if not, it stays with the option that the user has chosen. */
  private async readAgain(): Promise<void> {
    const quote = await orNothing(this.requests.getProcessedRepairDetail(this.quoteId()));
    // The draft is left alone here: it keeps the quote from the first load together with the
    // user's choice, while the page's amounts move on to `orderedOption`.
    if (quote?.isRepairWarrantyOrdered) this.quote.set(quote);
  }

  private async load(): Promise<void> {
    const load = () => this.requests.getProcessedRepairDetail(this.quoteId());
    const quote = await this.loadOrLeave('Loading quote…', 'There was an error loading the quote.', load);
    if (!quote) return;
    this.quote.set(quote);
    // The draft needs the quote as well, because the address page receives the draft and not this
    // page's signal.
    this.draft.change({ quote });
    // A quote can come without its request, and then no picture is looked for. This stands last so
    // that the quote doesn't wait for it.
    if (quote.request) this.picture.set(await this.findPicture(quote.request));
  }
}
