import { ChangeDetectionStrategy, Component, ElementRef, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { AmountPipe } from '../../../components/amount.pipe';
import { LotQuoteComponent } from '../../../components/cart-line/lot-quote.component';
import { ProductLineComponent } from '../../../components/cart-line/product-line.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { EditRowComponent } from '../../../components/rows/edit-row.component';
import { LabelInfoItemComponent } from '../../../components/rows/label-info-item.component';
import { Address } from '../../../models/address';
import { isAmount } from '../../../models/amount';
import { isLotQuote } from '../../../models/cart';
import type { LsiCartLine } from '../../../models/cart';
import { EmailUtil } from '../../../models/email-util';
import type { UserProfile } from '../../../models/user-profile';
import { logFault } from '../../../services/backend-error';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { CartUtil } from '../../../services/organisation/cart-util';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { GoogleAnalyticsService } from '../../../services/organisation/google-analytics.service';
import { CartReplaced } from '../../cart/active-cart';
import { OrderSummaryComponent } from '../../shipping/order-summary.component';
import { showAddressApplied } from '../address-applied';
import { CheckoutDraft } from '../checkout-draft';
import { CheckoutRequests } from '../checkout-requests';
import type { OrderVerificationData } from '../checkout-requests';
import { CheckoutStepComponent } from '../checkout-step.component';
import { OrderPlacement } from './order-placement';
import type { PlacementOutcome } from './order-placement';

const cardNames: Record<string, string> = { MC: 'Mastercard', Disc: 'Discover' };

const explanations = {
  'not placed': 'Your order was not placed. Please try again.',
  changed: 'Cart open on another device. Please try again.',
  unknown:
    'The connection was lost, and we could not find out whether your order was placed. ' +
    'Please check it here once you are connected again.',
  unclear:
    'We could not find out whether your order was placed. Please look for it under Orders before you submit it again.',
};

/** Shows the whole order for a last check, and places it. */
@Component({
  selector: 'page-order-verification',
  imports: [
    FormRowComponent,
    CheckoutStepComponent,
    AmountPipe,
    EditRowComponent,
    IonIcon,
    LabelInfoItemComponent,
    LoadFailedComponent,
    LotQuoteComponent,
    OrderSummaryComponent,
    PageHeaderComponent,
    ProductLineComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './order-verification.page.html',
  styleUrl: './order-verification.page.scss',
})
export class OrderVerificationPage implements OnInit {
  /** The payment gateway's token for the card; none for an order on account. */
  readonly tokenId = input<string>();
  /** The address step has stored an address that was new. */
  readonly newAddress = input<boolean>();

  private readonly analytics = inject(GoogleAnalyticsService);
  private readonly cartUtil = inject(CartUtil);
  private readonly draft = inject(CheckoutDraft);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly placement = inject(OrderPlacement);
  private readonly requests = inject(CheckoutRequests);
  private readonly stack = injectPageStack();

  // What it shows

  protected readonly data = signal<OrderVerificationData | undefined>(undefined);
  protected readonly failure = signal<unknown>(undefined);
  protected readonly profile = signal<UserProfile | undefined>(undefined);
  protected readonly showPrices = computed(() => this.generalData.getPermissions().showPrices);
  protected readonly account = computed(() => this.generalData.getActiveAccount());
  protected readonly cart = computed(() => this.data()?.currentCart ?? this.generalData.getActiveCart());
  protected readonly order = computed(() => this.data()?.currentWebOrder);
  private readonly orderNumber = computed<string | undefined>(() => this.order()?.Web_Order_Number__c);
  protected readonly shipTo = computed(() => this.order() && new Address(this.order()!).addressString());
  protected readonly billTo = computed(() => {
    const order = this.order();
    return order?.Bill_To_Address_Line_1__c ? new Address(order, true).addressString() : '';
  });
  protected readonly paymentType = computed(() => {
    const type: string = this.data()?.webOrderPayment?.Payment_Type__c ?? '';
    return cardNames[type] ?? type;
  });
  protected readonly orderedBy = computed(() =>
    [this.profile()?.firstName, this.profile()?.lastName].filter(Boolean).join(' '),
  );
  protected readonly recipients = computed(() => this.draft.details().recipients ?? '');
  protected readonly isLotQuote = isLotQuote;
  protected readonly isAmount = isAmount;

  private readonly isSubmitting = signal(false);
  /** The answer to a submission was lost: what has become of it must be known before another one. */
  protected readonly isUncertain = signal(false);
  protected readonly isDisabled = computed(() => !this.data() || this.isSubmitting());

  /** It closes by itself where the order turns out to have arrived, or is tried again once the connection is back. */
  private explanation?: Promise<HTMLIonAlertElement>;

  constructor() {
    this.events.on('cart:updated', () => (this.isOutdated = !this.tokenId())); // a card pays the old amount
    this.events.on('network:online', () => this.isUncertain() && this.submitOrder());
    // An order that seemed to have failed has gone through after all.
    this.events.on('webOrder:changed', () => this.isOrdered() && !this.isSubmitting() && this.finish());
  }

  ngOnInit(): void {
    void this.load();
    if (this.newAddress()) void showAddressApplied(this.messages);
  }

  ionViewDidEnter(): void {
    this.analytics.sendCheckoutScreenView(3, 'Order Verification');
    // A notification can have opened a quote over this page, and the user have ordered it.
    if (this.isOutdated) void (this.isUncertain() ? this.submitOrder() : this.loadAnew());
  }

  protected extendedPrice(line: LsiCartLine): string {
    return this.cartUtil.getPriceForDisplay(line, true);
  }

  protected showCoFeeExplanation(): void {
    void this.cartUtil.showCoFeeAlert();
  }

  protected typeRecipients(recipients: string): void {
    this.draft.change({ recipients });
  }

  // The ways back

  protected backToCart(): void {
    void this.stack.closeToRoot();
  }

  protected backToShipping(): void {
    void this.stack.closeTo('CheckoutAddressPage');
  }

  protected backToPayment(): void {
    void this.stack.close();
  }

  // The order

  /** Places the order; after a lost answer, finds out first whether that has happened already. */
  protected async submitOrder(): Promise<void> {
    if (this.isDisabled()) return;
    this.isSubmitting.set(true);
    void this.closeExplanation();
    this.typeRecipients(EmailUtil.compactEmails(this.recipients()));
    const wasUncertain = this.isUncertain();
    const outcome = wasUncertain
      ? await this.messages.whileLoading('Checking your order…', () => this.placement.findOut(this.cart()))
      : await this.messages.whileLoading('Submitting order…', () => this.place());
    if (outcome === 'placed') return this.finish();
    this.isSubmitting.set(false);
    this.isUncertain.set(outcome === 'unknown');
    await this.explain(outcome);
    if (wasUncertain && outcome !== 'unknown') await this.loadAnew();
  }

  private isOrdered(): boolean {
    return !!this.data() && this.data()!.currentCart.Id !== this.generalData.getActiveCart().Id;
  }

  private place(): Promise<PlacementOutcome> {
    return this.placement.place(this.cart(), this.orderNumber(), this.tokenId(), this.recipients());
  }

  private async finish(): Promise<void> {
    const { currentWebOrder: order, lsiCartLines } = this.data()!;
    const emails = this.recipients();
    this.isSubmitting.set(true); // nothing can submit a placed order again, however slowly the next page comes
    void this.closeExplanation();
    this.analytics.sendPurchase(order, lsiCartLines);
    this.draft.clear();
    await this.stack.replaceAll('CheckoutCompletePage', {
      orderNumber: this.orderNumber(),
      orderId: order.Id,
      emails,
    });
  }

  private async explain(outcome: Exclude<PlacementOutcome, 'placed'>): Promise<void> {
    const message = typeof outcome === 'string' ? explanations[outcome] : outcome.refusal;
    this.explanation = this.messages.alert({ message: message || explanations['not placed'] });
    await (await this.explanation).onDidDismiss();
    if (outcome === 'changed') this.backToCart();
  }

  private async closeExplanation(): Promise<void> {
    await (await this.explanation)?.dismiss();
  }

  // How it loads

  private isOutdated = false;
  /** Another account or cart begins anew: it needs an address of its own. */
  private readonly accountId = this.account()?.Id;
  private readonly cartId = this.generalData.getActiveCart().Id;

  private async loadAnew(): Promise<void> {
    const isCovered = !this.element.offsetParent; // then its return sees to it
    if (!this.isOutdated || this.isSubmitting() || isCovered) return;
    if (this.account()?.Id === this.accountId) await this.load();
    else this.backToCart();
  }

  protected async load(): Promise<void> {
    this.isOutdated = false;
    this.failure.set(undefined);
    try {
      await this.messages.whileLoading('Loading order details…', async () => {
        const data = await this.requests.retrieveOrderVerification();
        if (data.currentCart.Id !== this.cartId) throw new CartReplaced();
        this.data.set(data);
        this.profile.set(await this.generalData.getMyProfileData().catch(logFault));
      });
    } catch (error) {
      if (error instanceof CartReplaced) {
        await (await this.messages.alert({ message: error.message })).onDidDismiss();
        return this.backToCart();
      }
      this.data.set(undefined);
      this.failure.set(error);
    }
  }
}
