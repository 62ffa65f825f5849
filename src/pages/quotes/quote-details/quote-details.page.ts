/*
 * Loads one quote by its id into the `details` resource, from which the computed values derive
 * what is shown. Those values and the actions of the user read `details.value()` as present, so
 * they may be used only once the quote has loaded. From here the user can put the items into the
 * cart, save them to a list, open a single item or start a discussion. The shape of the quote,
 * with several lots, as one lot or as plain lines, decides which of these is offered and which
 * cart call is made.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, resource, signal } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { AccordionHeaderComponent } from '../../../components/accordion/accordion-header.component';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { AmountPipe } from '../../../components/amount.pipe';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import { formatAmount } from '../../../models/amount';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { GoogleAnalyticsService } from '../../../services/organisation/google-analytics.service';
import { CartRequests } from '../../cart/cart-requests';
import { ACCOUNT_QUESTION, quoteDetail } from '../quote';
import type { QuoteDetail, QuoteLineItem, QuoteLotGroup } from '../quote';
import { quoteInformation, shippingInformation } from '../quote-information';
import { QuoteLinesComponent } from '../quote-lines.component';
import { QuoteRequests } from '../quote-requests';

/** A quote of the branch: its items, amounts and terms, and the way into the cart. */
@Component({
  selector: 'page-quote-details',
  imports: [
    AccordionHeaderComponent,
    AccordionListComponent,
    ActionListItemComponent,
    AmountPipe,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    LoadFailedComponent,
    PageButtonComponent,
    PageHeaderComponent,
    QuoteLinesComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './quote-details.page.html',
})
export class QuoteDetailsPage {
  readonly salesQuoteId = input.required<string | null>();

  private readonly analytics = inject(GoogleAnalyticsService);
  private readonly cart = inject(CartRequests);
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(QuoteRequests);
  private readonly stack = injectPageStack();

  // What it shows

  protected readonly permissions = this.generalData.getPermissions();
  protected readonly details = resource({
    // A null id becomes an empty text. A resource skips loading only when its params are
    // undefined, so the loader runs in that case too.
    params: () => this.salesQuoteId() ?? '',
    loader: ({ params: id }) =>
      this.messages.whileLoading('Loading quote details…', async () =>
        quoteDetail(await this.requests.getQuoteDetail(id)),
      ),
  });
  /**
   * Holds the lots that are closed and not those that are open, so that every lot starts open
   * without any setup. Lots are told apart as objects, not by a key.
   */
  protected readonly closedLots = signal<ReadonlySet<QuoteLotGroup>>(new Set());
  /**
   * Needs the permission to save carts and an active account with an `Id`, and a quote that is
   * neither multi-lot nor a lot quote. One failed condition is enough to rule it out.
   */
  protected readonly canAddToList = computed(() => {
    const { isMultiLot, isLotQuote } = this.details.value()!;
    const mayAdd = this.permissions.allowSaveCarts && !!this.generalData.getActiveAccount()?.Id;
    return mayAdd && !isMultiLot && !isLotQuote;
  });

  protected readonly quoteInformationItems = computed(() => {
    const quote = this.details.value()!;
    // Without a `placedBy`, the business name of the website stands in for it.
    return quoteInformation(quote, quote.placedBy || this.generalData.getWebsite().Doing_Business_As_Name__c);
  });
  protected readonly shippingInformationItems = computed(() =>
    shippingInformation(this.details.value()!, this.generalData.getStateLabel()),
  );

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quote Detail');
  }

  // What the user can do

  protected async addToCart(): Promise<void> {
    const quote = this.details.value()!;
    const isForActiveAccount = quote.PCCustomerAccount === this.generalData.getActiveAccount()?.Id;
    // If the quote belongs to account "A1" while "A2" is active, the user is asked first, and
    // anything but a yes ends here. For the same account the question is skipped, as `&&` does not
    // go on to the dialog.
    if (!isForActiveAccount && !(await this.messages.confirm({ header: ACCOUNT_QUESTION }, 'OK', 'Cancel'))) return;
    await this.messages
      .whileLoading('Adding quote items to cart…', () => this.sendToCart(quote))
      .catch(() => undefined); // the user has been told
  }

  /**
   * Any error is passed on to `addToCart`, so the loading message lasts until the calls have ended
   * or failed.
   */
  private async sendToCart({ isMultiLot, lineCount, lineItems }: QuoteDetail): Promise<void> {
    const id = this.salesQuoteId()!;
    // A multi-lot quote has a cart call of its own, needs no line count, and leaves before the
    // analytics below.
    if (isMultiLot) {
      await this.cart.addAllLotQuoteItemsToCart(id);
      return;
    }
    // Awaited before the report to analytics, so that a failed addition is not counted as one.
    await this.cart.addAllStandardQuoteItemsToCart(id, lineCount);
    this.analytics.sendAddToCartAction(
      lineItems
        .filter(({ isNote }) => !isNote)
        .map((line) => ({
          productId: line.productId,
          catalogNumber: line.catalogNumber,
          manufacturerCode: line.manufacturerCode,
          quantity: line.quantityOrdered,
          partNumber: line.customerPartNumber,
          partDescription: line.customerPartDescription,
          costPerUnit: line.price,
        })),
    );
  }

  /**
   * An empty part is dropped together with its dash: a lot without a description shows just the
   * amount.
   */
  protected titleOf({ desc, extPrice }: QuoteLotGroup): string {
    return [desc, formatAmount(extPrice)].filter(Boolean).join(' - ');
  }

  /**
   * `isOpen` is the new state: true takes the lot out of the closed ones, false puts it in. A new
   * set is built each time because a signal given the same object again would not notify the
   * template.
   */
  protected toggleSection(lot: QuoteLotGroup, isOpen: boolean): void {
    this.closedLots.update(
      (closed) => new Set(isOpen ? [...closed].filter((other) => other !== lot) : [...closed, lot]),
    );
  }

  protected openQuoteItem(lineItem: QuoteLineItem): void {
    // The line does not carry these facts about the whole quote, so they go along with it.
    const { srNumber, isMultiLot, isLotQuote, PCCustomerAccount } = this.details.value()!;
    void this.stack.open('QuoteItemPage', { lineItem, srNumber, isMultiLot, isLotQuote, PCCustomerAccount });
  }

  protected addAllToMyList(): void {
    // The items are not handed over themselves, just the id of the quote and how many lines it
    // has.
    const params = { idToAdd: this.salesQuoteId()!, itemCount: this.details.value()!.lineItems.length };
    void this.stack.openModal('MyListAddPage', params);
  }

  protected startDiscussion(): void {
    const related = { relatedObjectId: this.salesQuoteId()!, relatedObjectType: 'quote' } as const;
    void this.stack.open('DiscussionDetailPage', { new: true, ...related });
  }
}
