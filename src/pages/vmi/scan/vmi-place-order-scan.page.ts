/*
 * Collects order lines by SKU for three kinds of orders, whose wording and rules for quantities
 * differ. A typed code goes through lookUp to find; addProductToRequest then joins the product
 * with the quantity, notes and adjustment and puts the line into the lines signal, from which
 * problems are derived. Without a connection any code is accepted as an empty product, and
 * verifyLines looks such lines up later, through an effect or at the latest on checkout. Lines are
 * recognised by reference, so a changed line is a new object.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { AmountPipe } from '../../../components/amount.pipe';
import { BreadcrumbsHeaderComponent } from '../../../components/breadcrumbs-header/breadcrumbs-header.component';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { HeaderWarningComponent } from '../../../components/header-warning/header-warning.component';
import { LabelledValueComponent } from '../../../components/labelled-value/labelled-value.component';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { SkuFieldComponent } from '../../../components/sku-field/sku-field.component';
import { SkuLookUp } from '../../../components/sku-field/sku-look-up';
import { ValueDisplayPipe } from '../../../components/value-display.pipe';
import { ItemQuantityUtil } from '../../../models/item-quantity-util';
import { StringUtil } from '../../../models/string-util';
import { DeviceUtil } from '../../../services/device-util';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { adjustmentNames, extendedPrice, isQuantity, isSameProduct, isUnverified } from '../../stock-work/work-records';
import type { AdjustmentType, VmiOrderLine, VmiOrderType, VmiProduct } from '../../stock-work/work-records';
import type { OrderInProgress } from '../order-in-progress';
import { OrderKeeping } from '../order-keeping';
import { VmiRequests } from '../vmi-requests';

const UNKNOWN = 'A product with this SKU does not exist in the VMI Product Catalog.';

/** What the page calls things for each kind of order. */
const texts: Record<
  VmiOrderType,
  Record<'form' | 'add' | 'list' | 'checkOut' | 'noQuantity' | 'screenName', string>
> = {
  replenishment: {
    form: 'Scan Products',
    add: 'Add to Order',
    list: 'Product Order List',
    checkOut: 'Checkout',
    noQuantity: 'You must select a quantity.',
    screenName: 'VMI Place Order Scan',
  },
  scaninout: {
    form: 'Product Information',
    add: 'Add Product',
    list: 'Added Products',
    checkOut: 'Checkout',
    noQuantity: 'The quantity is invalid.',
    screenName: 'VMI Scan In Out Adjustment Product Form',
  },
  cyclecount: {
    form: 'Product Information',
    add: 'Update Quantity',
    list: 'Updated Products',
    checkOut: 'Check Out',
    noQuantity: 'The quantity is invalid.',
    screenName: 'VMI Cycle Count Request',
  },
};

/** Collects the products of an order, adjustment or count by their codes. Without a connection it takes any code. */
@Component({
  selector: 'page-vmi-place-order-scan',
  imports: [
    AmountPipe,
    BreadcrumbsHeaderComponent,
    BrowsingOfflineComponent,
    FormRowComponent,
    HeaderNavComponent,
    HeaderWarningComponent,
    IonContent,
    IonFooter,
    IonIcon,
    LabelledValueComponent,
    NumberSelectorComponent,
    PageButtonComponent,
    PageHeaderComponent,
    SkuFieldComponent,
    ValueDisplayPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './vmi-place-order-scan.page.html',
  styleUrl: './vmi-place-order-scan.page.scss',
})
export class VmiPlaceOrderScanPage {
  readonly order = input.required<OrderInProgress>();

  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(VmiRequests);
  private readonly stack = injectPageStack();

  protected readonly isKeyboardOpen = inject(SoftKeyboard).isOpen;
  protected readonly isOnline = this.device.isOnline;

  // What it shows

  protected readonly type = computed(() => this.order().type);
  protected readonly texts = computed(() => texts[this.type()]);
  /**
   * The arrow function delays the call of find until a code is looked up, when the order input can
   * be read.
   */
  protected readonly lookUp = new SkuLookUp((sku) => this.find(sku));
  protected readonly product = computed(() => {
    const answer = this.lookUp.answer();
    // Answers can also be the words 'unknown' and 'failed', or missing; only an object is a
    // product.
    return typeof answer === 'object' ? answer : undefined;
  });
  protected readonly skuProblem = computed(() => {
    const answer = this.lookUp.answer();
    // Comes first, because an answer to an empty code says nothing about a product.
    if (answer && !this.lookUp.sku()) return 'SKU is required.';
    if (answer === 'failed') return 'This SKU could not be looked up. Check your connection and try again.';
    // Gives false, and thus no problem, for a found product and while there is no answer.
    return answer === 'unknown' && `${UNKNOWN}\nPlease enter a different SKU.`;
  });
  /** What is known of the product, as far as the account shows it. */
  protected readonly figures = computed(() => {
    const product = this.product();
    const { HideMinMaxQty, HideQtyAvailable, HideQtyOrdered } = this.order().vmiAccount ?? {};
    // Orders for replenishment show the catalog number only, so the flags of the account do not
    // matter to them.
    if (this.type() === 'replenishment') return Object.entries({ 'Catalog #': product?.CatalogNumber });
    // Spreading false adds nothing, which is how a hidden figure loses its label as well as its
    // value. Without a product the labels remain, with undefined values.
    return Object.entries({
      ...(!HideMinMaxQty && { 'Max Qty': product?.MaximumQty, 'Min Qty': product?.MinimumQty }),
      ...(!HideQtyAvailable && { 'Qty Available': product?.QtyAvailable }),
      ...(!HideQtyOrdered && { 'Qty Ordered': product?.QtyOrdered }),
    });
  });

  /**
   * The state of an untouched quantity field, to which it also returns after a product has been
   * added.
   */
  private readonly noQuantity = computed(() => (this.type() === 'replenishment' ? 0 : ''));
  /** As it was typed. */
  protected readonly quantity = linkedSignal<number | string>(() => this.noQuantity());
  /**
   * The typed value and the number read from it are kept apart: the field shows the first, while
   * checks, prices and order lines use the second.
   */
  private readonly quantityRead = computed(() => ItemQuantityUtil.read(String(this.quantity())));
  private readonly hasQuantity = computed(() => isQuantity(this.type(), this.quantityRead()));
  /**
   * Holds the complaint about a quantity back until it is called for: when the user changes the
   * quantity of a known product, or tries to add without a valid one.
   */
  private readonly isQuantityDue = signal(false);
  protected readonly quantityProblem = computed(() => {
    if (!this.isQuantityDue() || this.hasQuantity()) return false;
    // Number.isNaN is true only for the value NaN itself, not for a text that is no number. Such
    // an entry gets the message about whole numbers, any other the message of the order type.
    return Number.isNaN(this.quantity()) ? ItemQuantityUtil.NOT_WHOLE : this.texts().noQuantity;
  });
  protected readonly price = computed(() => {
    // Without a connection this is false and the price null, since an accepted code then brings no
    // product data with it.
    const product = this.isOnline() && this.product();
    return product ? extendedPrice(product, this.quantityRead()) : null;
  });
  protected readonly adjustmentType = signal<AdjustmentType>('ScanOut');
  protected readonly lineNotes = signal('');

  /**
   * Starts from the kept draft and starts over when another order comes in. The draft is read
   * untracked: a change of the draft alone would otherwise replace the lines on which the user is
   * working.
   */
  protected readonly lines = linkedSignal<readonly VmiOrderLine[]>(() => untracked(this.order().kept)?.products ?? []);
  protected readonly keeping = new OrderKeeping(this.order, this.lines, 'Scan');
  /** What is wrong with lines: the user has to remove them. */
  protected readonly problems = computed(() => {
    // Each line gets its first problem only, in the order unknown code, missing quantity,
    // duplicate. With product A at quantity 3, then B, then A again, only the last line is marked,
    // and its message names the quantity 3. Duplicates can turn up here after a look-up shows that
    // two codes belong to one product.
    const lines = this.lines();
    const problemOf = (line: VmiOrderLine, at: number) => {
      if (line.failReason) return UNKNOWN;
      if (!this.isComplete(line)) return 'This product has no quantity.';
      const known = lines.slice(0, at).find((other) => isSameProduct(other, line));
      return known && this.alreadyAdded(known);
    };
    return new Map(lines.map((line, at) => [line, problemOf(line, at)]));
  });
  /**
   * Lines without a problem are in the map too, with undefined as their value, so its size would
   * tell nothing.
   */
  protected readonly hasErrors = computed(() => [...this.problems().values()].some(Boolean));
  protected readonly adjustmentNames = adjustmentNames;
  protected readonly extendedPrice = extendedPrice;
  /** The quantities of lines as they were typed, by the codes. */
  private readonly typedQuantities = new Map<string, number | string>();

  // Adding products

  protected enterQuantity(quantity: number | string): void {
    // A repeated report of the same value must not count as an entry, or it would raise a
    // complaint before the user has changed anything.
    if (quantity === this.quantity()) return;
    this.quantity.set(quantity);
    // A quantity typed before the product is known raises no complaint yet.
    this.isQuantityDue.set(!!this.product());
  }

  protected chooseAdjustment(type: string): void {
    this.adjustmentType.set(type as AdjustmentType);
  }

  /**
   * Checks twice for duplicates: by code, which needs no look-up, and by product, since two codes
   * can lead to the same one. A line that lacks its quantity is no obstacle in either check; the
   * new line takes its place.
   */
  protected async addProductToRequest(): Promise<void> {
    // Belongs with take further down: a code that has just been added is not processed a second
    // time.
    if (this.lookUp.isJustTaken()) return;
    // All entries are read before the first await, because the user can go on typing while the
    // product is checked.
    const sku = this.lookUp.sku();
    const quantity = this.quantity();
    const QtyOrdered = this.quantityRead();
    const lineNotes = this.lineNotes();
    const AdjustmentType = this.adjustmentType();
    const known = this.lines().find((line) => StringUtil.lowercaseEqualsTrim(line.sku, sku));
    if (known && this.isComplete(known)) {
      await this.messages.alert({ message: this.alreadyAdded(known) });
      return;
    }
    // Looks the code up only if no product is at hand, which is also the case after a failed or
    // unknown answer.
    const product = this.product() ?? (await this.messages.whileLoading('Checking product…', () => this.lookUp.look()));
    const same = typeof product === 'object' && this.lines().find((line) => isSameProduct(line, product));
    if (same && this.isComplete(same)) {
      await this.messages.alert({ message: this.alreadyAdded(same) });
      return;
    }
    // From here on the complaint about the quantity may be shown beside the field, in addition to
    // the alert.
    if (typeof product !== 'object' || !isQuantity(this.type(), QtyOrdered)) {
      this.isQuantityDue.set(true);
      await this.messages.alert({
        message: 'Please check to make sure all required fields are filled out correctly.',
      });
      return;
    }
    // The entered values come after the product and win over members of the same name. For a code
    // accepted without a connection the product is empty, and the line consists of these values
    // alone.
    const line: VmiOrderLine = { ...product, sku, QtyOrdered: QtyOrdered!, lineNotes };
    // The other kinds of orders carry no adjustment, although the signal has a value for them too.
    if (this.type() === 'scaninout') line.AdjustmentType = AdjustmentType;
    // Remembered by code, so that messages can repeat the quantity as it was typed and not as it
    // was read.
    this.typedQuantities.set(sku, quantity);
    // What is known by now only lacked its quantity.
    this.lines.update((lines) => [...lines.filter((other) => other !== known && other !== same), line]);
    // Set by hand wherever the user changes the lines; results of a look-up do not set it.
    this.keeping.isDirty.set(true);
    this.lookUp.take(sku);
    // What has been entered for the next product meanwhile stays.
    if (this.quantity() === quantity) this.quantity.set(this.noQuantity());
    // Only notes that are still the ones just added are cleared, as with the quantity above and
    // the adjustment below.
    if (this.lineNotes() === lineNotes) this.lineNotes.set('');
    if (this.adjustmentType() === AdjustmentType) this.adjustmentType.set('ScanOut');
    this.isQuantityDue.set(false);
    this.confirm('Item has been added.');
  }

  protected async removeProduct(line: VmiOrderLine): Promise<void> {
    const question =
      this.type() === 'replenishment'
        ? { header: 'Remove Item', message: 'Are you sure you want to remove this item from the request?' }
        : { header: 'Remove Product', message: 'Are you sure you want to remove this product?' };
    if (!(await this.messages.confirm(question, 'Remove', 'Cancel'))) return;
    // Removes this very line, even if another one has the same code.
    this.lines.update((lines) => lines.filter((other) => other !== line));
    this.keeping.isDirty.set(true);
    this.confirm('Item has been removed.');
  }

  /**
   * Lines from a draft have no typed quantity on this page, so their number is shown, 0 included.
   * A question mark stands for a draft line without a quantity.
   */
  protected quantityOf({ sku, QtyOrdered }: VmiOrderLine): number | string {
    return this.typedQuantities.get(sku) ?? QtyOrdered ?? '?';
  }

  /** Drafts may hold products without a quantity. */
  private isComplete({ QtyOrdered }: VmiOrderLine): boolean {
    return isQuantity(this.type(), QtyOrdered);
  }

  private alreadyAdded(line: VmiOrderLine): string {
    return `This product has already been added with a quantity of ${this.quantityOf(line)}.`;
  }

  private async find(sku: string): Promise<VmiProduct | undefined> {
    // An empty object counts as a found product, where undefined would mean an unknown code. Lines
    // made from it stay unverified until they can be looked up.
    if (!this.isOnline()) return {};
    return this.requests.lookupVmiProduct(sku, this.order().account.pcAccountNumber!);
  }

  /** The other kinds are entered faster than one reads. */
  private confirm(message: string): void {
    if (this.type() === 'replenishment') void this.messages.toast({ message, buttons: ['OK'] });
  }

  // Going on

  protected async checkOut(): Promise<void> {
    // Must be finished before hasErrors is read, because the look-up can mark lines as failed or
    // reveal duplicates.
    if (this.isOnline() && this.lines().some(this.isDue))
      await this.messages.whileLoading('Checking products…', () => this.verifyLines());
    if (this.hasErrors())
      await this.messages.alert({ message: 'Please remove products with errors before continuing.' });
    else void this.stack.open('VmiOrderVerificationPage', { order: this.order(), products: this.lines() });
  }

  constructor() {
    // An unknown code takes the quantity of a replenishment order back to 0; the other kinds keep
    // what was typed.
    effect(() => {
      if (this.lookUp.answer() === 'unknown' && this.type() === 'replenishment') this.quantity.set(0);
    });
    effect(() => {
      // Runs again when the connection or the lines change. verifyLines is called untracked, so
      // that the signals it reads do not become further triggers of this effect.
      if (this.isOnline() && this.lines().some(this.isDue)) void untracked(() => this.verifyLines());
    });
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', this.texts().screenName);
  }

  /**
   * The look-up in progress, if there is one. The effect and checkOut can both ask for it and then
   * wait for the same run instead of sending each request twice.
   */
  private verifying?: Promise<void>;
  /** Lines that were looked up, though the organisation may know no more than their codes. */
  private readonly verified = new WeakSet<VmiOrderLine>();
  /**
   * Failed lines are left out, or they would be looked up again without end. As an arrow function
   * it keeps its this when passed to some and filter.
   */
  private readonly isDue = (line: VmiOrderLine) => isUnverified(line) && !line.failReason && !this.verified.has(line);

  /** Codes that were taken without a connection are looked up as soon as there is one: the order would be refused. */
  private verifyLines(): Promise<void> {
    // Cleared after success and failure alike, so that lines added later can start a new run.
    return (this.verifying ??= this.lookUpLines().finally(() => (this.verifying = undefined)));
  }

  private async lookUpLines(): Promise<void> {
    // Maps each old line to its replacement. The list may change during the requests, and
    // replacing by line leaves additions and removals made meanwhile intact.
    const verified = new Map<VmiOrderLine, VmiOrderLine>();
    const look = async (line: VmiOrderLine) => {
      const product = await this.find(line.sku);
      const { sku, QtyOrdered, lineNotes, AdjustmentType } = line;
      // The entries of the user are put over the product data, so the look-up changes neither
      // quantity nor notes.
      const found = product && { ...product, sku, QtyOrdered, lineNotes, AdjustmentType };
      // If the connection was lost, find answered with an empty product, which proves nothing; the
      // line then stays due for the next run.
      if (found && this.isOnline()) this.verified.add(found);
      // An unknown code keeps its line but gets a failReason, which problems turns into a message
      // and which blocks the checkout.
      verified.set(line, found ?? { ...line, failReason: 'fail' });
    };
    // The requests run side by side. One that fails leaves its line unchanged and still due,
    // without spoiling the results of the others.
    await Promise.allSettled(this.lines().filter(this.isDue).map(look));
    // With no result at all the signal is left alone: a new array would trigger the effect, which
    // would find the same lines due and ask again at once.
    if (verified.size) this.lines.update((lines) => lines.map((line) => verified.get(line) ?? line));
  }
}
