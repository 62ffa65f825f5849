import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonButton, IonButtons, IonHeader, IonIcon, IonToolbar } from '@ionic/angular';
import { logFault } from '../../../services/backend-error';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { CartRequests } from '../cart-requests';
import { LineActions } from '../line-actions';
import { SavedItemsComponent } from '../saved-items/saved-items.component';
import { ShoppingCartComponent } from '../shopping-cart/shopping-cart.component';

type Tab = 'cart' | 'saved';
const screenNames: Record<Tab, string> = { cart: 'Cart', saved: 'Saved Items' };

/** The cart over everything else: what is in it, and what is saved for later. The checkout opens on top. */
@Component({
  selector: 'page-cart',
  imports: [IonButton, IonButtons, IonHeader, IonIcon, IonToolbar, SavedItemsComponent, ShoppingCartComponent],
  providers: [LineActions],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './cart.page.html',
  styleUrls: ['../../../components/theme-toolbar.scss', './cart.page.scss'],
})
export class CartPage {
  private readonly events = injectEvents();
  private readonly requests = inject(CartRequests);
  protected readonly stack = injectPageStack();
  private readonly shoppingCart = viewChild.required(ShoppingCartComponent);
  private readonly savedItems = viewChild(SavedItemsComponent);

  protected readonly selected = signal<Tab>('cart');
  /** The saved items load when they are first looked at. */
  protected readonly savedOpened = signal(false);
  protected readonly numberSavedItems = signal(0);

  constructor() {
    const { events } = this;
    events.on('go:to:savedForLater', () => this.select('saved'));
    events.on('go:to:cart:page', () => this.select('cart'));
    events.on('savedForLater:updated', () => this.countSavedItems());
    // From a page over the cart, "VIEW" and the cart's icon lead back to it.
    events.on('go:to:cart', async () => {
      await this.stack.goBack('first');
      this.select('cart');
    });
    // They belong to the cart, which can give way to the next one: another device may have ordered it.
    const generalData = inject(GeneralDataService);
    const cartId = computed(() => generalData.getActiveCart().Id);
    effect(() => {
      cartId();
      untracked(() => events.publish('savedForLater:updated'));
    });
  }

  ionViewWillEnter(): void {
    this.enterTab();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', screenNames[this.selected()]);
  }

  protected select(tab: Tab): void {
    if (tab === this.selected()) return;
    if (tab === 'saved') this.savedOpened.set(true);
    this.selected.set(tab);
    // A tab that is opened for the first time is there after the next rendering.
    setTimeout(() => this.enterTab());
    this.ionViewDidEnter();
  }

  private enterTab(): void {
    if (this.selected() === 'cart') this.shoppingCart().entered();
    else this.savedItems()?.entered();
  }

  private async countSavedItems(): Promise<void> {
    const count = await this.requests.getNumberItemsSavedForLater().catch(logFault);
    if (count !== undefined) this.numberSavedItems.set(count);
  }
}
