import { ChangeDetectionStrategy, Component, DestroyRef, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { AmountPipe } from '../../../components/amount.pipe';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { injectProblemAlert } from '../../../components/checked-form/problem-alert';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { infoDialogLook } from '../../../components/info-dialog/info-dialog.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { StringUtil } from '../../../models/string-util';
import { CardScanner } from '../../../services/device/card-scanner';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { GoogleAnalyticsService } from '../../../services/organisation/google-analytics.service';
import { PaymentService } from '../../../services/organisation/payment.service';
import { OrderSummaryComponent } from '../../shipping/order-summary.component';
import { showAddressApplied } from '../address-applied';
import { CheckoutRequests } from '../checkout-requests';
import { CheckoutStepComponent } from '../checkout-step.component';
import {
  expirationProblem,
  gatewayExpiration,
  inferCardType,
  isSecurityCodeValid,
  readExpiration,
  tokenOf,
} from './card';
import type { CreditCardType } from './card';

const emptyCard = { number: '', name: '', expiration: '', securityCode: '' };
type CardField = keyof typeof emptyCard;

const kinds: Record<CreditCardType, string> = {
  Visa: 'Visa',
  MC: 'MasterCard',
  Amex: 'American Express',
  Disc: 'Discover',
};

/**
 * Takes a credit card. Its number and security code go from here to the payment gateway and to nobody else:
 * they live in this page until the gateway has given a token for them.
 */
@Component({
  selector: 'page-checkout-payment',
  imports: [FormRowComponent, CheckoutStepComponent, AmountPipe, IonIcon, OrderSummaryComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './checkout-payment.page.html',
  styleUrl: './checkout-payment.page.scss',
})
export class CheckoutPaymentPage implements OnInit {
  /** The address step has stored an address that was new. */
  readonly newAddress = input(false);
  readonly anyItemsHidePrice = input(false);

  private readonly alertProblem = injectProblemAlert();
  private readonly analytics = inject(GoogleAnalyticsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly payment = inject(PaymentService);
  private readonly requests = inject(CheckoutRequests);
  private readonly scanner = inject(CardScanner);
  private readonly stack = injectPageStack();

  // What it shows

  protected readonly cart = computed(() => this.generalData.getActiveCart());
  protected readonly showPrices = computed(
    () => !this.anyItemsHidePrice() && this.generalData.getPermissions().showPrices,
  );
  protected readonly kinds = Object.entries(kinds);
  protected readonly card = signal(emptyCard);
  protected readonly kind = computed(() => inferCardType(this.card().number));
  protected readonly kindName = computed(() => (this.kind() ? kinds[this.kind()!] : ''));

  private readonly problems = computed<Record<CardField, string | undefined>>(() => {
    const { number, name, expiration, securityCode } = this.card();
    // Without a number nobody knows yet how long its code is.
    const isCodeRight = number && !this.kind() ? !!securityCode : isSecurityCodeValid(securityCode, this.kind());
    return {
      number: this.kind() ? undefined : 'Please enter a valid card number.',
      name: StringUtil.isBlank(name) ? 'Please Enter Name on Card.' : undefined,
      expiration: expirationProblem(expiration),
      securityCode: isCodeRight ? undefined : 'Please enter a valid security code.',
    };
  });
  /** The fields that the user has left, or all after an attempt to go on: only then is a mistake one. */
  private readonly finished = signal<ReadonlySet<CardField>>(new Set());

  /** The gateway's card form; it is good for one card. */
  private readonly formUrl = signal('');
  protected readonly isDisabled = computed(() => !this.formUrl());
  protected readonly canScan = signal(false);
  protected readonly isNumberFocused = signal(false);

  constructor() {
    askBeforeLosing(() => Object.values(this.card()).some(Boolean));
  }

  ngOnInit(): void {
    void this.requestForm();
    void this.scanner.canScan().then((can) => this.canScan.set(can));
    if (this.newAddress()) void showAddressApplied(this.messages);
  }

  ionViewDidEnter(): void {
    this.analytics.sendCheckoutScreenView(2, 'Payment Information');
  }

  protected error(field: CardField): string | undefined {
    return this.finished().has(field) ? this.problems()[field] : undefined;
  }

  // What the user enters

  protected type(field: CardField, text: string): void {
    this.card.update((card) => ({ ...card, [field]: text }));
  }

  /** Cards are printed, and often copied, with blanks between their digits. */
  protected typeDigits(field: 'number' | 'securityCode', input: HTMLInputElement): void {
    input.value = input.value.replace(/\D/g, '');
    this.type(field, input.value);
  }

  /** Sets the slash by itself after the month, so that the number keys are enough. */
  protected typeExpiration(input: HTMLInputElement, event: Event): void {
    const isDeleting = (event as InputEvent).inputType?.startsWith('delete');
    if (!isDeleting) input.value = input.value.replace(/^([2-9])$/, '0$1').replace(/^(\d\d)\/?(\d*).*$/, '$1/$2');
    this.type('expiration', input.value);
  }

  protected finish(field: CardField): void {
    const date = field === 'expiration' && readExpiration(this.card().expiration);
    if (date) this.type('expiration', `${date.slice(5)}/${date.slice(0, 4)}`);
    if (this.card()[field]) this.finished.update((finished) => new Set([...finished, field]));
  }

  /** The bar that scans a card stays long enough to be tapped. */
  protected leaveNumber(): void {
    setTimeout(() => this.isNumberFocused.set(false), 50);
  }

  protected showSecurityCodeHelp(): void {
    void this.stack.openModal('CvvInfoPage', {}, infoDialogLook);
  }

  protected async scanCard(): Promise<void> {
    this.analytics.sendCreditCardScanOpenedEvent();
    const scanned = await this.scanner.scan().catch(() => undefined);
    if (!scanned) return;
    this.card.set({
      number: scanned.cardNumber,
      name: scanned.cardholderName,
      expiration: `${String(scanned.expiryMonth).padStart(2, '0')}/${scanned.expiryYear}`,
      securityCode: scanned.cvv,
    });
    this.analytics.sendCreditCardScanSuccessEvent();
  }

  // The way on

  protected async submitPaymentInfo(): Promise<void> {
    if (this.isDisabled()) return;
    this.finished.set(new Set(Object.keys(emptyCard) as CardField[]));
    if (Object.values(this.problems()).some(Boolean)) {
      const message = 'Please fill out all credit card fields before continuing.';
      await this.alertProblem({ message });
      return;
    }
    const tokenId = await this.messages
      .whileLoading('Submitting payment info…', () => this.exchangeCard())
      .catch(() => undefined);
    this.forgetCard();
    if (!tokenId) return this.fail();
    await this.stack.open('OrderVerificationPage', { tokenId });
    // After a placed order this page is gone; else the user is back, and has to enter the card again.
    if (this.destroyRef.destroyed) return;
    await this.requestForm();
  }

  private async exchangeCard(): Promise<string> {
    const { number, name, expiration, securityCode } = this.card();
    const date = readExpiration(expiration)!;
    await this.requests.storePayment(this.kind()!, date, name);
    return tokenOf(await this.payment.postPayment(this.formUrl(), number, gatewayExpiration(date), securityCode));
  }

  private forgetCard(): void {
    this.card.set(emptyCard);
    this.finished.set(new Set());
    this.formUrl.set('');
  }

  private async requestForm(): Promise<void> {
    const reply = await this.messages
      .whileLoading('Loading…', () => this.requests.getPaymentFormUrl())
      .catch(() => undefined);
    if (reply?.success === true && reply.formUrl) this.formUrl.set(reply.formUrl);
    else await this.fail();
  }

  /** Leaving the error page always leads back to the cart. */
  private async fail(): Promise<void> {
    if (this.destroyRef.destroyed) return;
    await this.stack.open('CheckoutErrorPage');
    if (!this.destroyRef.destroyed) await this.stack.closeToRoot();
  }
}
