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
  viewChild,
} from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { AmountPipe } from '../../../components/amount.pipe';
import { BreadcrumbsHeaderComponent } from '../../../components/breadcrumbs-header/breadcrumbs-header.component';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { HeaderWarningComponent } from '../../../components/header-warning/header-warning.component';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ValueDisplayPipe } from '../../../components/value-display.pipe';
import { StringUtil } from '../../../models/string-util';
import { DeviceUtil } from '../../../services/device-util';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/page-stack';
import { SoftKeyboard } from '../../../services/soft-keyboard';
import { DataAbstractionService } from '../data-abstraction.service';
import type { OrderInProgress } from '../order-in-progress';
import { extendedPrice } from '../vmi-records';
import type { VmiOrderLine, VmiProduct } from '../vmi-records';
import { VmiRequests } from '../vmi-requests';
import { SkuLookUp } from './sku-look-up';

const UNKNOWN = 'A product with this SKU does not exist in the VMI Product Catalog.';

/** Collects the products of an order by their codes. Without a connection it takes any code. */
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
    NumberSelectorComponent,
    PageButtonComponent,
    PageHeaderComponent,
    ValueDisplayPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './vmi-place-order-scan.page.html',
  styleUrl: './vmi-place-order-scan.page.scss',
})
export class VmiPlaceOrderScanPage {
  readonly order = input.required<OrderInProgress>();

  private readonly data = inject(DataAbstractionService);
  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(VmiRequests);
  private readonly stack = injectPageStack();
  private readonly selector = viewChild.required(NumberSelectorComponent);

  protected readonly isKeyboardOpen = inject(SoftKeyboard).isOpen;
  protected readonly isOnline = this.device.isOnline;

  // What it shows

  protected readonly lookUp = new SkuLookUp((sku) => this.find(sku));
  protected readonly product = computed(() => {
    const answer = this.lookUp.answer();
    return typeof answer === 'object' ? answer : undefined;
  });
  protected readonly skuProblem = computed(() => {
    const answer = this.lookUp.answer();
    if (answer && !this.lookUp.sku()) return 'SKU is required.';
    if (answer === 'failed') return 'This SKU could not be looked up. Check your connection and try again.';
    return answer === 'unknown' && `${UNKNOWN}\nPlease enter a different SKU.`;
  });
  protected readonly price = computed(() => {
    const product = this.isOnline() && this.product();
    return product ? extendedPrice(product, this.selector().totalProduct()) : null;
  });
  protected readonly lacksQuantity = signal(false);
  protected readonly lineNotes = signal('');

  protected readonly lines = linkedSignal<readonly VmiOrderLine[]>(() => untracked(this.order().kept)?.products ?? []);
  protected readonly hasErrors = computed(() => this.lines().some(({ failReason }) => failReason));
  protected readonly extendedPrice = extendedPrice;
  protected readonly unknownText = UNKNOWN;

  // Adding products

  protected async scan(): Promise<void> {
    const sku = await this.stack.openModal('ScannerBackdropPage');
    if (StringUtil.isNotBlank(sku)) this.lookUp.enter(sku);
  }

  protected quantityChanged(quantity: number | ''): void {
    this.lacksQuantity.set(!!this.product() && !quantity);
  }

  protected async addProductToRequest(): Promise<void> {
    const sku = this.lookUp.sku();
    const known = this.lines().find((line) => StringUtil.lowercaseEqualsTrim(line.sku, sku));
    if (known) {
      const message = `This product has already been added with a quantity of ${known.QtyOrdered}.`;
      await this.messages.alert({ message });
      return;
    }
    const product = this.product() ?? (await this.messages.whileLoading('Checking product…', () => this.lookUp.look()));
    const quantity = Number(this.selector().totalProduct());
    if (typeof product !== 'object' || !quantity) {
      this.lacksQuantity.set(!quantity);
      await this.messages.alert({
        message: 'Please check to make sure all required fields are filled out correctly.',
      });
      return;
    }
    const line = { ...product, sku, QtyOrdered: quantity, lineNotes: this.lineNotes() };
    this.lines.update((lines) => [...lines, line]);
    this.isDirty.set(true);
    this.lookUp.clear();
    this.lineNotes.set('');
    this.selector().setQuantity(0);
    this.lacksQuantity.set(false);
    this.confirm('Item has been added.');
  }

  protected async removeProduct(line: VmiOrderLine): Promise<void> {
    const message = 'Are you sure you want to remove this item from the request?';
    if (!(await this.messages.confirm({ header: 'Remove Item', message }, 'Remove', 'Cancel'))) return;
    this.lines.update((lines) => lines.filter((other) => other !== line));
    this.isDirty.set(true);
    this.confirm('Item has been removed.');
  }

  private async find(sku: string): Promise<VmiProduct | null | undefined> {
    if (!this.isOnline()) return {};
    return (await this.requests.lookupVmiProduct(sku, this.order().account.pcAccountNumber!)).vmiProduct;
  }

  private confirm(message: string): void {
    void this.messages.toast({ message, buttons: ['OK'] });
  }

  // Keeping the order

  /** A line was added or removed since the last save. */
  protected readonly isDirty = signal(false);
  protected readonly isSaved = signal(false);
  private readonly isNew = computed(() => !untracked(this.order().kept));

  /** False when it could not be saved; the user has been told. */
  protected async saveOrder(): Promise<boolean> {
    const order = this.order();
    try {
      const draft = await this.messages.whileLoading('Saving order…', () =>
        this.data.saveDraftOrder(order.content(this.lines()), 'Scan', order.kept()?.localOrderId),
      );
      const isUpdate = !this.isNew() || (this.isDirty() && this.isSaved());
      order.kept.set(draft);
      this.isSaved.set(true);
      this.isDirty.set(false);
      this.confirm(isUpdate ? 'Draft Order has been updated.' : 'Order has been saved as a Draft Order.');
      return true;
    } catch {
      await this.messages.alert({ message: 'Your order could not be saved. Please try again.' });
      return false;
    }
  }

  private async mayLeave(): Promise<boolean> {
    const isSaved = !this.isDirty() && (this.isSaved() || !this.isOnline());
    if (isSaved || this.order().isSubmitted) return true;
    const alert = await this.messages.alert({
      header: 'Save Order?',
      message: 'Would you like to save your changes to this order?',
      buttons: [
        { text: 'No', role: 'leave' },
        { text: 'Save Draft', role: 'save' },
      ],
    });
    const { role } = await alert.onDidDismiss();
    return role === 'leave' || (role === 'save' && this.saveOrder());
  }

  // Going on

  protected async checkOut(): Promise<void> {
    if (this.isOnline() && this.lines().some(isUnverified))
      await this.messages.whileLoading('Checking products…', () => this.verifyLines());
    if (this.hasErrors())
      await this.messages.alert({ message: 'Please remove products with errors before continuing.' });
    else void this.stack.open('VmiOrderVerificationPage', { order: this.order(), products: this.lines() });
  }

  constructor() {
    this.stack.askBeforeLeaving(() => this.mayLeave());
    effect(() => {
      if (this.lookUp.answer() === 'unknown') untracked(() => this.selector().setQuantity(0));
    });
    effect(() => {
      if (this.isOnline() && this.lines().some(isUnverified)) void untracked(() => this.verifyLines());
    });
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Place Order Scan');
  }

  private verifying?: Promise<void>;

  /** Codes that were taken without a connection are looked up as soon as there is one: the order would be refused. */
  private verifyLines(): Promise<void> {
    return (this.verifying ??= this.lookUpLines().finally(() => (this.verifying = undefined)));
  }

  private async lookUpLines(): Promise<void> {
    const verified = new Map<VmiOrderLine, VmiOrderLine>();
    const look = async (line: VmiOrderLine) => {
      const product = await this.find(line.sku);
      verified.set(line, product ? { ...product, ...line } : { ...line, failReason: 'fail' });
    };
    await Promise.allSettled(this.lines().filter(isUnverified).map(look));
    if (verified.size) this.lines.update((lines) => lines.map((line) => verified.get(line) ?? line));
  }
}

function isUnverified({ CatalogNumber, failReason }: VmiOrderLine): boolean {
  return !CatalogNumber && !failReason;
}
