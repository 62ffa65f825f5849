import { DestroyRef, Injectable, inject } from '@angular/core';
import type { LsiCartLine } from '../../models/cart';
import { Messages } from '../../services/messages';
import { CartLines } from '../cart/cart-lines';
import { MyListsRequests } from './my-lists-requests';

/** The lines of the list on screen, and what the user makes of their quantities. */
@Injectable()
export class ListLines extends CartLines {
  private readonly messages = inject(Messages);
  private readonly requests = inject(MyListsRequests);

  /** What the list holds, as far as is known. */
  private readonly stored = new Map<string, unknown>();
  private lastSaving: Promise<unknown> = Promise.resolve();

  constructor() {
    super();
    // What was typed last is sent without a word when the user goes back.
    inject(DestroyRef).onDestroy(() => {
      for (const { cartLine } of this.unsaved())
        if (!this.check([this.find(cartLine.Id)!])) void this.send(cartLine.Id).catch(() => undefined);
    });
  }

  override take(lines: readonly LsiCartLine[]): void {
    for (const { cartLine } of lines) this.stored.set(cartLine.Id, cartLine.Quantity_Ordered__c);
    super.take(lines);
  }

  /** Settles when nothing is on its way to the list any more. */
  async settled(): Promise<void> {
    await this.lastSaving;
  }

  /** Whether these can be ordered as they stand; if not, the user is told. */
  async areOrderable(lines: readonly LsiCartLine[]): Promise<boolean> {
    const subHeader = this.check(lines);
    if (subHeader) await this.messages.alert({ subHeader });
    return !subHeader;
  }

  /** Saves what was typed, if anything was. False when that was refused or failed; the user knows why then. */
  async save(id: string): Promise<boolean> {
    const line = this.find(id);
    if (!line || !this.isNews(id)) return true;
    if (!(await this.areOrderable([line]))) return false;
    try {
      await this.send(id);
      return true;
    } catch {
      this.change(id, { Quantity_Ordered__c: this.stored.get(id) as number });
      this.saved(id, this.stored.get(id));
      await this.messages.toast({ message: 'Your change could not be saved. Please try again.' });
      return false;
    }
  }

  /** One after the other: no quantity is overtaken by an older one. */
  private async send(id: string): Promise<void> {
    const typed = this.find(id)!.cartLine.Quantity_Ordered__c;
    const quantity = Number(typed);
    const saving = this.lastSaving.then(() => this.requests.updateMyListItemQuantity(id, quantity));
    this.lastSaving = saving.catch(() => undefined);
    await saving;
    this.stored.set(id, quantity);
    this.saved(id, typed);
  }
}
