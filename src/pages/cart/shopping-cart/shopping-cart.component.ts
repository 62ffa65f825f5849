/*
 * Loads the active cart, lets its lines be changed and takes it on to the checkout or a quote
 * request. Changes go out through CartRequests or LineActions, and the replies are put into
 * CartContents, from which the computed members read. Bus events report changes to the cart: one
 * makes the page reload at once, the other sets isOutdated, which entered() looks at when the page
 * is seen again. The counter in loads keeps a late cart reply from replacing a newer one, and
 * isProceeding keeps the button locked while an order is checked and sent.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, ElementRef, computed, inject, signal } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { AmountPipe } from '../../../components/amount.pipe';
import { LotQuoteComponent } from '../../../components/cart-line/lot-quote.component';
import { injectProblemAlert } from '../../../components/checked-form/problem-alert';
import { injectProblemFocus } from '../../../components/checked-form/problems';
import { HeaderWarningComponent } from '../../../components/header-warning/header-warning.component';
import { FooterTotalComponent } from '../../../components/order-step/footer-total.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { NextStep } from '../../../components/save-on-leaving.directive';
import { MAX_PHOTOS, isLotQuote } from '../../../models/cart';
import type { LineChangeReply, LsiCartLine } from '../../../models/cart';
import { shippingOptionsOf } from '../../../models/shipping-matrix-entry-wrapper';
import { logFault } from '../../../services/backend-error';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { GoogleAnalyticsService } from '../../../services/organisation/google-analytics.service';
import { CartBreadcrumbsComponent } from '../../checkout/cart-breadcrumbs.component';
import { OrderSummaryComponent } from '../../shipping/order-summary.component';
import { ActiveCart } from '../active-cart';
import { CartContents } from '../cart-contents';
import { CartRequests } from '../cart-requests';
import { CartRowComponent } from '../cart-row/cart-row.component';
import { LineActions } from '../line-actions';
import { OrderChoicesComponent } from '../order-choices/order-choices.component';
import { RemovableLineComponent } from '../removable-line.component';

/** The active cart: its lines, what they come to, and the ways on to an order or a quote. */
@Component({
  selector: 'shopping-cart',
  imports: [
    AmountPipe,
    CartBreadcrumbsComponent,
    CartRowComponent,
    FooterTotalComponent,
    HeaderWarningComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    LotQuoteComponent,
    OrderChoicesComponent,
    OrderSummaryComponent,
    PageHeaderComponent,
    RemovableLineComponent,
  ],
  providers: [CartContents],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './shopping-cart.component.html',
  styleUrl: './shopping-cart.component.scss',
})
export class ShoppingCartComponent {
  private readonly actions = inject(LineActions);
  private readonly active = inject(ActiveCart);
  private readonly alertProblem = injectProblemAlert();
  private readonly analytics = inject(GoogleAnalyticsService);
  /**
   * The providers entry above gives each page component its own instance, so its lines and cart
   * are not shared through the root injector.
   */
  protected readonly contents = inject(CartContents);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly keyboard = inject(SoftKeyboard);
  private readonly messages = inject(Messages);
  private readonly requests = inject(CartRequests);
  private readonly showProblem = injectProblemFocus();
  private readonly stack = injectPageStack();

  /**
   * Field initialisers run from top to bottom, so this has to stay below contents.
   */
  private readonly lines = this.contents.lines;
  /**
   * A template reaches only the members of its class, so the imported function is put on it.
   */
  protected readonly isLotQuote = isLotQuote;
  protected readonly permissions = computed(() => this.generalData.getPermissions());
  /**
   * Exactly MAX_PHOTOS attachment lines are still accepted; one more turns this true, which stops
   * both canRequestQuote and, through setDisabled(), the way to the checkout.
   */
  protected readonly excessCustomImages = computed(
    () => this.lines.all().filter((line) => line.cartLine.Is_Attachment__c).length > MAX_PHOTOS,
  );
  /**
   * One line that is not custom is enough, so a cart of custom lines alone cannot be added.
   */
  protected readonly canAddAllToMyList = computed(
    () => this.permissions().allowSaveCarts && this.lines.all().some((line) => !line.cartLine.Is_Custom__c),
  );
  protected readonly canRequestQuote = computed(
    () => this.permissions().allowRequestQuote && !this.excessCustomImages(),
  );
  /**
   * Turns false while the soft keyboard is open, even if the account and the permission would
   * allow an order.
   */
  protected readonly canOrder = computed(
    () => !!this.generalData.getActiveAccount()?.Id && this.permissions().allowWebOrders && !this.keyboard.isOpen(),
  );
  /**
   * Starts locked, so goToNextPage() does nothing until setDisabled() has looked at the lines.
   */
  protected readonly isDisabled = signal(true);

  constructor() {
    this.events.on('cartLines:updated', () => this.load());
    // A change that comes while LineActions is storing does not mark the page as outdated, so
    // entered() will not load the whole cart again for it.
    this.events.on('cart:updated', () => {
      this.setDisabled();
      if (!this.actions.isStoring) this.isOutdated = true;
    });
    inject(DestroyRef).onDestroy(() => {
      this.loads++; // drops the replies that are still under way
      this.actions.saveWhatWasTyped(this.lines);
    });
  }

  // What the user does with lines

  protected typeQuantity(id: string, quantity: number | ''): void {
    this.lines.type(id, quantity);
    this.setDisabled();
  }

  /**
   * Starts the save and hands back its promise; setDisabled() runs right after the start, without
   * waiting for the reply. Moving on to the next field shows no indicator. The promise settles
   * with whether the line was saved, on which requestAQuote() depends.
   */
  protected readonly saveQuantity = (id: string, next?: NextStep): Promise<boolean> => {
    const indicator = next === 'field' ? undefined : 'Updating quantity…';
    const saving = this.actions.saveQuantity(this.lines, id, (reply) => this.takeLineChange(reply), indicator);
    this.setDisabled();
    return saving;
  };

  /**
   * The line is looked up by its id after each wait, as a reload may have replaced or dropped it
   * while the question was open or the request was under way.
   */
  protected async removeCartItem({ cartLine: { Id: id } }: LsiCartLine): Promise<void> {
    if (!(await this.actions.confirmRemoval()) || !this.lines.find(id)) return;
    const reply = await this.trying('Removing item…', () => this.requests.removeCartLine(id));
    if (!reply) return;
    // The line is taken out before the reply is applied, because takeOut() needs its product data
    // for the analytics event.
    this.takeOut(this.lines.find(id));
    this.takeLineChange(reply);
  }

  private takeLineChange(reply: LineChangeReply): void {
    this.contents.takeChange(reply.currentCart, shippingOptionsOf(reply.shippingMatrixEntryWrappers));
  }

  protected async removeAllItems(): Promise<void> {
    const message = 'Are you sure you want to remove all items from the cart?';
    if (!(await this.messages.confirm({ header: 'Remove All Items', message }, 'Remove', 'Cancel'))) return;
    const cart = await this.trying('Removing all items…', () => this.requests.removeAllCartLines());
    if (!cart) return;
    this.takeOut(...this.lines.all());
    this.contents.takeChange(cart);
  }

  protected showOptions(line: LsiCartLine): void {
    const saveForLater = { text: 'Save For Later', handler: () => void this.saveForLater(line.cartLine.Id) };
    void this.actions.showOptions(this.lines, line, saveForLater);
  }

  /**
   * A failed request is told to the user and leaves no cart, so the line then stays where it is.
   * The event goes out only once the line has left the active cart.
   */
  private async saveForLater(id: string): Promise<void> {
    const cart = await this.requests.moveCartItemToSavedForLater(id).catch((error) => this.actions.tellUnsaved(error));
    const line = this.lines.find(id);
    if (!cart || !line) return;
    this.takeOut(line);
    this.events.publish('savedForLater:updated');
    this.contents.takeChange(cart);
    await this.actions.showMoved('Your items were saved for later.', 'go:to:savedForLater');
  }

  /** A line may be gone already, when a reload came before the reply. */
  private takeOut(...lines: (LsiCartLine | undefined)[]): void {
    // A line that is missing yields an empty array, which flatMap dissolves: one found line and
    // one undefined give an array of one. With nothing left, neither a removal nor an analytics
    // event follows.
    const gone = lines.flatMap((line) => line?.cartLine ?? []);
    if (!gone.length) return;
    for (const { Id } of gone) this.lines.remove(Id);
    this.analytics.sendRemoveFromCartEvent(
      gone.map((line) => ({
        productId: line.Product_ID__c,
        catalogNumber: line.Catalog_Number__c,
        manufacturerCode: line.Manufacturer_Code__c,
        quantity: Number(line.Quantity_Ordered__c),
      })),
    );
  }

  protected async addAllToMyList(): Promise<void> {
    await this.stack.openModal('MyListAddPage', {
      idToAdd: this.contents.cart().Id,
      itemCount: this.lines.all().length,
    });
  }

  // The ways on

  private isProceeding = false;

  /**
   * Setting isProceeding first keeps a cart:updated event that arrives on the way from unlocking
   * the button through setDisabled(). The lock lasts through the alert or the whole visit to the
   * checkout.
   */
  protected async goToNextPage(): Promise<void> {
    if (this.isDisabled()) return;
    this.isProceeding = true;
    this.isDisabled.set(true);
    const subHeader = this.orderProblem();
    if (subHeader) await this.alertProblem({ subHeader });
    else await this.checkOut();
    this.isProceeding = false;
    // The button stays usable, so that another tap says again what is wrong.
    this.isDisabled.set(false);
  }

  /**
   * Gives the first problem found, so the order of the checks is the order in which the user hears
   * of them; undefined means that the order may go on.
   */
  private orderProblem(): string | undefined {
    const cart = this.contents.cart();
    if (!cart.Shipping_Matrix_Entry__c) return 'Please select a shipping method to proceed.';
    // A payment method that the cart holds but that is no longer among those offered counts as not
    // selected.
    if (!this.contents.paymentMethods().includes(cart.Payment_Method__c ?? ''))
      return 'Please select a payment method to proceed.';
    if (!this.lines.all().length) return 'Please add at least one item to your cart to proceed.';
    // A carrier is asked for only when an account number was entered without one; with both left
    // out, the order passes.
    if (this.contents.takesCarrier() && !cart.Carrier__c && cart.Carrier_Account_Number__c)
      return 'Please enter a carrier to proceed.';
    return this.lines.check();
  }

  /** Settles when the user is back from the checkout. */
  private async checkOut(): Promise<void> {
    const { contents } = this;
    // The same array goes into the request and into takeStored(), so what is marked as stored is
    // what was sent, even if the list of lines changes meanwhile.
    const lines = this.lines.all();
    const cart = await this.requests
      .cartProceedToShipping(contents.cart(), contents.takesCarrier(), lines)
      .catch((error) => this.actions.tellUnsaved(error));
    if (!cart) return;
    contents.takeStored(cart, lines);
    // Set before the checkout opens, so that entered() loads the cart afresh when the user
    // returns.
    this.isOutdated = true;
    await this.stack.open('CheckoutAddressPage');
  }

  /**
   * Unsaved lines are stored one after the other, and the first that fails ends the request with
   * the page still open. The event is therefore published only after each of those saves has
   * succeeded.
   */
  protected async requestAQuote(): Promise<void> {
    if (this.lines.check()) return this.showProblem();
    // The quote request is made of the cart as it is stored.
    for (const { cartLine } of this.lines.unsaved()) if (!(await this.saveQuantity(cartLine.Id))) return;
    this.events.publish('cart:request:quote', this.contents.cart().Id);
    await this.stack.closeModal();
  }

  // How it loads

  /** Something else than this page has changed the cart, or may have. */
  private isOutdated = true;
  /**
   * The number of the latest load. Each load remembers its own, and a different number here means
   * that a later load, or the end of the page, has overtaken it: if load 1 answers after load 2
   * began, 1 is not 2 and its cart is ignored.
   */
  private loads = 0;

  /** The page is about to be seen: at first, and after a page over it has closed. */
  entered(): void {
    if (this.isOutdated) void this.load('Loading cart…');
    else void this.active.review();
  }

  /**
   * With an indicator, a failure is shown and closes the page; without one, the load runs quietly
   * in the background.
   */
  private async load(indicator?: string): Promise<void> {
    const mine = ++this.loads;
    // Cleared before the requests rather than after them, so that a change reported during the
    // load can set it again and is not forgotten.
    this.isOutdated = false;
    // Each reply is taken as it comes: the cart could change while it waits for the discounts.
    const read = async () => {
      // offsetParent is null for an element that is not displayed, so a background load under
      // another page skips the review.
      const isSeen = indicator || this.element.offsetParent;
      if (isSeen) await this.active.review();
      await Promise.all([
        this.requests.retrieveCart().then((reply) => mine === this.loads && this.contents.take(reply)),
        this.requests.getDiscountsForWebsite().then((discounts) => this.contents.discounts.set(discounts)),
      ]);
    };
    try {
      await (indicator ? this.messages.whileLoading(indicator, read) : read());
    } catch (error) {
      logFault(error);
      // An overtaken load must not mark the page as outdated or raise an alert, since a newer one
      // is answerable for what is shown.
      if (mine !== this.loads) return;
      // Lets the next entered() try again.
      this.isOutdated = true;
      if (!indicator) return; // what is on screen stays
      const alert = await this.messages.alert({ header: 'Error', message: 'There was an error loading your cart.' });
      await alert.onDidDismiss();
      await this.stack.closeModal();
    }
  }

  /**
   * Does nothing during goToNextPage(), which sets the button itself at the end. Otherwise an
   * empty cart, too many attachments or a single line error locks it.
   */
  private setDisabled(): void {
    if (this.isProceeding) return;
    this.isDisabled.set(!this.lines.all().length || this.excessCustomImages() || this.lines.errors().size > 0);
  }

  /**
   * Turns a rejection into a message to the user and a result without a value, which callers take
   * as the sign to stop before they touch the lines.
   */
  private trying<T>(indicator: string, work: () => Promise<T>): Promise<T | undefined> {
    return this.messages.whileLoading(indicator, work).catch((error) => this.actions.tellUnsaved(error));
  }
}
