import { DestroyRef, Injectable, inject } from '@angular/core';
import type { ActionSheetButton } from '@ionic/core';
import type { LineChangeReply, LsiCartLine } from '../../models/cart';
import type { Cart } from '../../models/general-data';
import { ProductSearchResult } from '../../models/product-search-result';
import { ExplainedFailure, logFault } from '../../services/backend-error';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { injectPageStack } from '../../services/navigation/page-stack';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import type { CartLines } from './cart-lines';
import { CartRequests } from './cart-requests';
import { quantityProblem } from './cart-rules';

/** What a user can do with a line, in the cart and among the saved items alike. */
@Injectable()
export class LineActions {
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly page = inject(DestroyRef);
  private readonly requests = inject(CartRequests);
  private readonly stack = injectPageStack();

  /** While the cart's own pages store a cart, they need not read it again. */
  isStoring = false;

  store(cart: Cart): void {
    this.isStoring = true;
    this.generalData.setActiveCart(cart);
    this.isStoring = false;
  }

  /** Sends a typed quantity if it can be ordered. False when the cart has not taken it; the user knows why then. */
  async saveQuantity(
    lines: CartLines,
    id: string,
    take: (reply: LineChangeReply) => void,
    indicator?: string,
  ): Promise<boolean> {
    const line = lines.find(id);
    // "Proceed With Order" may have checked or sent it just before.
    if (!line || !lines.isNews(id)) return true;
    const problem = lines.check([line]);
    if (problem) {
      await this.messages.alert({ subHeader: problem });
      return false;
    }
    const quantity = line.cartLine.Quantity_Ordered__c!;
    const send = () => this.requests.updateCartItemQuantity(id, quantity);
    try {
      const reply = await (indicator ? this.messages.whileLoading(indicator, send) : send());
      lines.saved(id, quantity);
      take(reply);
      return true;
    } catch (error) {
      this.tellUnsaved(error);
      return false;
    }
  }

  /** For a page that is going away: what was typed last is sent without a word. */
  saveWhatWasTyped(lines: CartLines): void {
    for (const line of lines.unsaved()) {
      if (quantityProblem(line)) continue;
      const { Id, Quantity_Ordered__c: quantity } = line.cartLine;
      this.requests
        .updateCartItemQuantity(Id, quantity!)
        .then((reply) => this.generalData.setActiveCart(reply.currentCart), logFault);
    }
  }

  /** Tells of a change that failed, and reads what the cart holds: it may not be what the screen shows. */
  tellUnsaved(error: unknown): undefined {
    const problem =
      error instanceof ExplainedFailure
        ? { message: error.message, duration: 6000 }
        : { message: 'Your change could not be saved. Please try again.' };
    void this.messages.toast(problem);
    this.events.publish('cartLines:updated');
    this.events.publish('savedForLater:updated');
  }

  /** Tells where lines have gone; the way there ends with the cart's page. */
  async showMoved(message: string, where: 'go:to:savedForLater' | 'go:to:cart:page'): Promise<void> {
    const view = { text: 'VIEW', handler: () => this.events.publish(where) };
    const toast = await this.messages.toast({ message, duration: 5000, buttons: [view] });
    if (this.page.destroyed) await toast.dismiss();
    else this.page.onDestroy(() => void toast.dismiss());
  }

  confirmRemoval(): Promise<boolean> {
    const message = 'Are you sure you want to remove this item from the cart?';
    return this.messages.confirm({ header: 'Remove Item', message }, 'Remove', 'Cancel');
  }

  /** Offers what can be done with the line; `move` takes it out of the list it is in. */
  async showOptions(lines: CartLines, { cartLine: { Id: id } }: LsiCartLine, move: ActionSheetButton): Promise<void> {
    const line = lines.find(id);
    if (!line) return;
    const { Notes__c: note, Is_Custom__c: isCustom } = line.cartLine;
    const canList = this.generalData.getPermissions().allowSaveCarts && !isCustom;
    const editNote = () => void this.editNote(lines, line);
    const deleteNote = () => {
      lines.change(id, { Notes__c: '' });
      this.requests.saveCartLineNote('', id).catch((error) => {
        lines.change(id, { Notes__c: note });
        this.tellUnsaved(error);
      });
    };
    await this.messages.actionSheet({
      buttons: [
        ...(canList ? [{ text: 'Add to My Lists', handler: () => void this.addToList(line) }] : []),
        move,
        { text: note || line.attachmentImageId ? 'Edit Note' : 'Add Note', handler: editNote },
        ...(note && !line.attachmentImageId ? [{ text: 'Delete Note', role: 'destructive', handler: deleteNote }] : []),
        { text: 'Cancel', role: 'cancel' },
      ],
    });
  }

  private async editNote(lines: CartLines, line: LsiCartLine): Promise<void> {
    const note = await this.stack.open('ShoppingCartNotePage', { lsiCartLine: line });
    if (note !== undefined) lines.change(line.cartLine.Id, { Notes__c: note });
  }

  private async addToList(line: LsiCartLine): Promise<void> {
    const Product = {
      UniqueProductID_Key: line.zuvProductId,
      ProductName: line.productName,
      MfrShortDescription: line.productShortDescription,
      MfrCatalog: line.manufacturerCatalog,
      ThumbnailURL: line.thumbnailUrl,
      CustomerPartNumber_Key: line.partNumber,
      CustomerPartDescription: line.partDescription,
      ZUVMfrCode: line.manufacturerCode,
      ZUVMfrCatalog: line.catalogNumber,
      StockIndicator_Key: line.stockIndicator,
    };
    const Price = { SalesMinOrderQuantity: line.salesMinOrderQuantity, SoldInMultiples: line.soldInMultiples };
    await this.stack.openModal('MyListAddPage', {
      product: new ProductSearchResult({ Product, Price }, false),
      qty: line.cartLine.Quantity_Ordered__c,
      quoteId: line.cartLine.Sales_Quote__c,
      itemCount: 1,
    });
  }
}
