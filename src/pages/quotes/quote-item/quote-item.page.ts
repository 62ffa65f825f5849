/*
 * Shows one line of a quote that the opener passes in, and lets the user put it into the cart when
 * the quote is neither a lot quote nor a multi-lot one. The line itself is not loaded; only the
 * product behind it is looked up, to learn the minimum and the multiple in which it is sold.
 * Adding runs through a fixed chain: check the quantity, make sure the quote's account is the
 * active one, then send the item with its quote and line ids. Each step can end the chain, and
 * nothing is sent to the cart before the earlier ones have passed.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton, IonContent } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { AmountPipe } from '../../../components/amount.pipe';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { HeaderWarningComponent } from '../../../components/header-warning/header-warning.component';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccordionItem } from '../../../models/accordion-item';
import { formatAmount, priceUnitText } from '../../../models/amount';
import { ItemQuantityUtil } from '../../../models/item-quantity-util';
import { productsOf } from '../../../models/product-search-result';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { SearchService } from '../../../services/organisation/search.service';
import { AccountRequests } from '../../account/account-requests';
import { CartRequests } from '../../cart/cart-requests';
import { ItemDescriptionComponent } from '../item-description.component';
import { ACCOUNT_QUESTION } from '../quote';
import type { QuoteLineItem } from '../quote';

/** One item of a quote. Unless the quote is sold only as a whole, the item can go into the cart alone. */
@Component({
  selector: 'page-quote-item',
  imports: [
    AccordionListComponent,
    AmountPipe,
    HeaderNavComponent,
    HeaderWarningComponent,
    IonButton,
    IonContent,
    ItemDescriptionComponent,
    NumberSelectorComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './quote-item.page.html',
  styleUrl: './quote-item.page.scss',
})
export class QuoteItemPage {
  readonly lineItem = input.required<QuoteLineItem>();
  readonly srNumber = input.required<string>();
  readonly isMultiLot = input.required<boolean>();
  readonly isLotQuote = input.required<boolean>();
  /** The id of the one account for which the quote can be ordered. */
  readonly PCCustomerAccount = input<string>();

  private readonly accounts = inject(AccountRequests);
  private readonly cart = inject(CartRequests);
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly search = inject(SearchService);
  private readonly stack = injectPageStack();

  protected readonly isCpnEnabled = !!this.generalData.getIsCpnEnabled();
  /**
   * Falls back to the raw code when priceUnitText has no text for it, and to an empty text when
   * there is no code at all.
   */
  protected readonly unitText = (code: string | undefined) => priceUnitText(code) || (code ?? '');
  protected readonly displayWarning = signal(false);
  private readonly numberSelector = viewChild(NumberSelectorComponent);

  /**
   * Also decides whether the product is looked up at all, since the resource below takes its
   * parameter from here.
   */
  protected readonly canBeAdded = computed(() => !this.isMultiLot() && !this.isLotQuote());

  /** Says in which quantities the product is sold. Without it any quantity is sent, and the cart checks it. */
  protected readonly product = resource({
    // A resource with undefined params stays idle, so neither a lot quote nor a line without a
    // product id causes a request.
    params: () => (this.canBeAdded() ? this.lineItem().productId : undefined),
    // A failed lookup ends as undefined instead of putting the resource into its error state.
    // Those who read value() then see the same as before loading, and the page goes on without an
    // order rule.
    loader: ({ params: productId }) =>
      this.messages.whileLoading('Loading…', () => this.findProduct(productId)).catch(() => undefined),
  });
  /**
   * Stays an empty text while there is no product; doAddToCart relies on that to choose its
   * general message instead.
   */
  protected readonly orderRule = computed(() => {
    const product = this.product.value();
    return product ? ItemQuantityUtil.orderRule(product.minOrderQuantity, product.soldInMultiples) : '';
  });

  protected readonly quoteInformationItems = computed<AccordionItem[]>(() => {
    const line = this.lineItem();
    // A discount of 0 is shown as "0%"; only an undefined one leaves the row's value empty.
    const { productId, cashDiscountPercent: discount } = line;
    // A product id of "0" counts as no product, just like a missing one. The spread below then
    // adds nothing, and the item row stays plain text instead of a link to the product.
    const isInCatalog = productId && productId !== '0';
    return [
      {
        key: 'Item',
        value: `${line.manufacturerCode ?? ''} ${line.catalogNumber ?? ''}`,
        ...(isInCatalog && { type: 'link', dest: () => this.stack.open('ProductDetailPage', { productId }) }),
      },
      { key: 'Quantity', value: line.quantityOrdered },
      { key: 'Unit Price', value: formatAmount(line.price) },
      { key: 'UOM', value: this.unitText(line.costUOM) },
      { key: 'Disc', value: discount === undefined ? '' : `${discount}%` },
      { key: 'Price', value: formatAmount(line.extPrice) },
      { key: 'Customer Part #', value: line.customerPartNumber, condition: this.isCpnEnabled },
      { key: 'Customer Part Description', value: line.customerPartDescription, condition: this.isCpnEnabled },
    ];
  });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quote Item Detail');
  }

  protected quantityFocused(hasFocus: boolean): void {
    // While no product is loaded both numbers become 0, so no warning shows. A minimum of 1 with
    // multiples of 1 restricts nothing and shows none either, whereas multiples of 5 bring it up
    // as soon as the field has the focus. Losing the focus hides it again.
    const { minOrderQuantity = 0, soldInMultiples = 0 } = this.product.value() ?? {};
    this.displayWarning.set(hasFocus && (minOrderQuantity > 1 || soldInMultiples > 1));
  }

  protected async doAddToCart(): Promise<void> {
    // Without a number selector in the view this is Number(undefined), which is NaN, the same as
    // for a text that is no number.
    const quantity = Number(this.numberSelector()?.totalProduct());
    const { minOrderQuantity, soldInMultiples } = this.product.value() ?? {};
    if (!ItemQuantityUtil.canBeAdded(quantity, minOrderQuantity, soldInMultiples)) {
      // The order rule is empty when no product was found, so a general request for a quantity
      // takes its place. NaN gets a message of its own below, because the rule would not explain
      // what is wrong with the entry.
      const rule = this.orderRule() || 'Please enter a quantity.';
      await this.messages.alert({ subHeader: Number.isNaN(quantity) ? ItemQuantityUtil.NOT_WHOLE : rule });
      return;
    }
    // Must be finished before the item is sent, so that the cart request is made under the account
    // for which the quote can be ordered.
    if (!(await this.useAccountOfQuote())) return;
    const line = this.lineItem();
    // The prices and part numbers come from the quote line, not from the product that was looked
    // up, so the quoted price is what goes to the cart. A line type of exactly "Stock" gives "S";
    // everything else, a missing type included, gives "X".
    const product = {
      zuvProductId: line.productId,
      catalogNumber: line.catalogNumber,
      manufacturerCode: line.manufacturerCode,
      stockIndicator: line.sqLineType === 'Stock' ? 'S' : 'X',
      price: line.price,
      priceUnitOfMeasure: line.priceUOM,
      partNumber: line.customerPartNumber,
      partDescription: line.customerPartDescription,
      isCustom: false,
    };
    // Ties the cart item to the quote and to the line it came from.
    const origin = { quoteId: line.salesQuote, quoteLineId: line.quoteLineId };
    await this.messages
      .whileLoading('Adding to cart…', () => this.cart.addItemToCart(product, quantity, origin))
      .catch(() => undefined); // the user has been told
  }

  /** Gives false if the user declines to change the account, or the change fails. */
  private async useAccountOfQuote(): Promise<boolean> {
    // A quote without a set account, or one whose account is active already, needs neither the
    // check of the cart nor a question.
    const accountId = this.PCCustomerAccount();
    if (!accountId || accountId === this.generalData.getActiveAccount()?.Id) return true;
    // The account must not change for an item that is refused afterwards.
    const hasRoom = await this.messages
      .whileLoading('Checking your cart…', () => this.cart.checkRoomWithoutQuotes())
      .then(
        () => true,
        () => false, // the user has been told
      );
    // Both outcomes of the check were turned into a boolean above, so a refusal ends here quietly,
    // without a second message and before the user is asked anything.
    if (!hasRoom) return false;
    if (!(await this.messages.confirm({ header: ACCOUNT_QUESTION }, 'OK', 'Cancel'))) return false;
    try {
      await this.messages.whileLoading('Changing account…', () => this.accounts.changeAccount(accountId));
      return true;
    } catch (error) {
      // Unlike the cart calls, this failure is reported here, with the given sentence handed over
      // for failureText to use.
      const message = failureText(error, 'Your account could not be changed. Please try again.');
      await this.messages.alert({ message });
      return false;
    }
  }

  private async findProduct(productId: string) {
    // Prices and availability are asked for only as far as the user's permissions allow.
    const { showPrices, showAvailability } = this.generalData.getPermissions();
    const wanted = { includePricing: showPrices, includeAvailability: showAvailability };
    // One id is asked for, so the first product is the answer; an empty result gives undefined,
    // which the page treats like a failed lookup. The general data must have been loaded by the
    // time this runs.
    return productsOf(await this.search.doSearchByProductIds([productId], wanted), this.generalData.data()!)[0];
  }
}
