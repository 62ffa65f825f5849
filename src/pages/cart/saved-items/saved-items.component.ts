/*
 * Shows the items put aside and lets the user change, remove or return them to the cart. The list
 * is read when the tab is entered while outdated, and whenever a savedForLater:updated event
 * arrives; this component publishes that event itself after a removal or return, so its own
 * handler reloads the list. A reply that holds the cart is stored through the shared line actions,
 * which also report failed changes.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, inject, signal } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderWarningComponent } from '../../../components/header-warning/header-warning.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { NextStep } from '../../../components/save-on-leaving.directive';
import { invalidProductsText } from '../../../models/cart';
import type { LineChangeReply, LsiCartLine } from '../../../models/cart';
import type { Cart } from '../../../models/general-data';
import { logFault } from '../../../services/backend-error';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { GoogleAnalyticsService } from '../../../services/organisation/google-analytics.service';
import { CartLines } from '../cart-lines';
import { CartRequests } from '../cart-requests';
import { CartRowComponent } from '../cart-row/cart-row.component';
import { LineActions } from '../line-actions';
import { RemovableLineComponent } from '../removable-line.component';

/** What the user has put aside out of the cart. */
@Component({
  selector: 'saved-items',
  imports: [CartRowComponent, HeaderWarningComponent, IonContent, IonIcon, PageHeaderComponent, RemovableLineComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './saved-items.component.html',
  styles: ':host { display: flex; flex-direction: column; }',
})
export class SavedItemsComponent {
  private readonly actions = inject(LineActions);
  private readonly analytics = inject(GoogleAnalyticsService);
  private readonly events = injectEvents();
  private readonly messages = inject(Messages);
  private readonly requests = inject(CartRequests);

  protected readonly lines = new CartLines();
  protected readonly invalidProductsString = signal('');
  protected readonly dataLoaded = signal(false);
  protected readonly disableReturnAll = signal(false);

  constructor() {
    this.events.on('savedForLater:updated', () => this.load());
    // Typed quantities the cart has not taken are sent when the component goes; those that cannot
    // be ordered are skipped.
    inject(DestroyRef).onDestroy(() => this.actions.saveWhatWasTyped(this.lines));
  }

  /** The items are about to be seen. */
  entered(): void {
    if (this.isOutdated) void this.load('Loading saved items…');
  }

  /**
   * An arrow function in a field, so that it keeps its this when handed to a row as the save
   * input.
   */
  protected readonly saveQuantity = (id: string, next: NextStep): Promise<boolean> => {
    const take = ({ currentCart }: LineChangeReply) => this.actions.store(currentCart);
    // The loading message is shown when the next step is a tap; otherwise the quantity is sent
    // without one.
    return this.actions.saveQuantity(this.lines, id, take, next === 'tap' ? 'Updating quantity…' : undefined);
  };

  protected async remove({ cartLine: { Id: id } }: LsiCartLine): Promise<void> {
    // Looked up again after the question, since a reload may have dropped the line while it was
    // open.
    if (!(await this.actions.confirmRemoval()) || !this.lines.find(id)) return;
    const reply = await this.requests.removeCartLine(id).catch((error) => this.actions.tellUnsaved(error));
    if (!reply) return;
    this.lines.remove(id);
    this.actions.store(reply.currentCart);
    this.events.publish('savedForLater:updated');
  }

  protected showOptions(line: LsiCartLine): void {
    const returnToCart = { text: 'Return Item to Cart', handler: () => void this.returnToCart(line.cartLine.Id) };
    void this.actions.showOptions(this.lines, line, returnToCart);
  }

  private async returnToCart(id: string): Promise<void> {
    const cart = await this.requests.moveSavedCartItemToCart(id).catch((error) => this.actions.tellUnsaved(error));
    const line = this.lines.find(id);
    if (!cart || !line) return;
    this.lines.remove(id);
    this.returned(cart, [line], 'Item has been returned to cart.');
  }

  protected async returnAll(): Promise<void> {
    if (this.disableReturnAll()) return;
    this.disableReturnAll.set(true);
    // The catch resolves to undefined, so the flag below is released after a failure too.
    const cart = await this.requests.moveAllSavedCartItemsToCart().catch((error) => this.actions.tellUnsaved(error));
    this.disableReturnAll.set(false);
    if (!cart) return;
    // Kept before the list is emptied, because the analytics report needs the returned lines.
    const lines = this.lines.all();
    this.lines.take([]);
    this.returned(cart, lines, 'Items have been returned to cart.');
  }

  private returned(cart: Cart, lines: readonly LsiCartLine[], message: string): void {
    this.events.publish('cartLines:updated');
    this.actions.store(cart);
    this.events.publish('savedForLater:updated');
    void this.actions.showMoved(message, 'go:to:cart:page');
    // A typed quantity may be text, so it becomes a number for the report: '15' is sent as 15.
    this.analytics.sendAddToCartAction(
      lines.map((line) => ({
        productId: line.zuvProductId,
        catalogNumber: line.catalogNumber,
        manufacturerCode: line.manufacturerCode,
        costPerUnit: line.price,
        quantity: Number(line.cartLine.Quantity_Ordered__c),
      })),
    );
  }

  /**
   * True until a load starts and again after the latest one fails; entering the tab loads only
   * then.
   */
  private isOutdated = true;
  private loads = 0;

  private async load(indicator?: string): Promise<void> {
    // Numbers the loads so that the latest wins: if load 2 starts while load 1 is waiting, the
    // reply to 1 finds 2 in the counter and is dropped.
    const mine = ++this.loads;
    // Cleared before the reply, so that entering the tab meanwhile does not start a second load.
    this.isOutdated = false;
    const read = () => this.requests.retrieveCartSavedItems();
    try {
      const reply = await (indicator ? this.messages.whileLoading(indicator, read) : read());
      if (mine !== this.loads) return;
      this.lines.take(reply.lsiCartLines);
      this.invalidProductsString.set(invalidProductsText(reply.invalidProducts));
      this.dataLoaded.set(true);
    } catch (error) {
      logFault(error);
      if (mine !== this.loads) return;
      this.isOutdated = true;
      // Coming back to the saved items tries again; what is on screen stays.
      if (indicator)
        await this.messages.alert({ header: 'Error', message: 'There was an error loading your saved items.' });
    }
  }
}
