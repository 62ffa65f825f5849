import { signal } from '@angular/core';
import type { LsiCartLine } from '../../models/cart';
import type { CartLine } from '../../models/general-data';
import { quantityProblem } from './cart-rules';

/** The lines on screen with what the user has done to them: a reload brings the cart's, and keeps what was typed. */
export class CartLines {
  private readonly lines = signal<readonly LsiCartLine[]>([]);
  private readonly wrong = signal<ReadonlySet<string>>(new Set());
  /** Lines whose typed quantity is not stored yet. */
  private readonly typed = new Set<string>();
  /** Those of them whose present quantity was refused. */
  private readonly refused = new Set<string>();

  readonly all = this.lines.asReadonly();
  /** Lines that are marked as wrong. */
  readonly errors = this.wrong.asReadonly();

  take(lines: readonly LsiCartLine[] = []): void {
    const before = new Map(this.lines().map((line) => [line.cartLine.Id, line]));
    const ids = new Set(lines.map((line) => line.cartLine.Id));
    for (const id of this.typed) if (!ids.has(id)) this.typed.delete(id);
    this.wrong.update((wrong) => new Set([...wrong].filter((id) => this.typed.has(id))));
    this.lines.set(
      lines.map((line) => {
        const typed = this.typed.has(line.cartLine.Id) && before.get(line.cartLine.Id);
        return typed ? withChanges(line, { Quantity_Ordered__c: typed.cartLine.Quantity_Ordered__c }) : line;
      }),
    );
  }

  find(id: string): LsiCartLine | undefined {
    return this.lines().find((line) => line.cartLine.Id === id);
  }

  change(id: string, changes: Partial<CartLine>): void {
    this.lines.update((lines) => lines.map((line) => (line.cartLine.Id === id ? withChanges(line, changes) : line)));
  }

  type(id: string, quantity: number | ''): void {
    this.typed.add(id);
    this.refused.delete(id);
    this.change(id, { Quantity_Ordered__c: quantity });
    // A corrected quantity loses its mark at once; a new mistake is marked when the typing is over.
    const line = this.find(id);
    if (line && !quantityProblem(line)) this.wrong.update((wrong) => without(wrong, id));
  }

  /** Lines whose typed quantities still have to reach the cart. */
  unsaved(): LsiCartLine[] {
    return this.lines().filter((line) => this.typed.has(line.cartLine.Id));
  }

  /** Whether a typed quantity has neither been refused nor reached the cart. */
  isNews(id: string): boolean {
    return this.typed.has(id) && !this.refused.has(id);
  }

  /** The cart holds this quantity now; what was typed since is not stored yet. */
  saved(id: string, quantity: unknown): void {
    if (this.find(id)?.cartLine.Quantity_Ordered__c === quantity) this.typed.delete(id);
  }

  remove(id: string): void {
    this.lines.update((lines) => lines.filter((line) => line.cartLine.Id !== id));
    this.wrong.update((wrong) => without(wrong, id));
    this.typed.delete(id);
  }

  /** Marks the lines whose quantity cannot be ordered, and gives the last one's problem. */
  check(lines: readonly LsiCartLine[] = this.lines()): string | undefined {
    const wrong = new Set(this.wrong());
    let last: string | undefined;
    for (const line of lines) {
      const problem = quantityProblem(line);
      for (const ids of [wrong, this.refused])
        if (problem) ids.add(line.cartLine.Id);
        else ids.delete(line.cartLine.Id);
      last = problem ?? last;
    }
    this.wrong.set(wrong);
    return last;
  }
}

function without(ids: ReadonlySet<string>, id: string): ReadonlySet<string> {
  return new Set([...ids].filter((other) => other !== id));
}

function withChanges(line: LsiCartLine, changes: Partial<CartLine>): LsiCartLine {
  return { ...line, cartLine: { ...line.cartLine, ...changes } };
}
