import { signal } from '@angular/core';

/** What the user has entered on the way to an order or a request, while they go back and forth between its pages. */
export abstract class Draft<Details extends object> {
  private owner?: string;
  private readonly entered = signal<Partial<Details>>({});
  readonly details = this.entered.asReadonly();

  /** Starts empty, unless it is still the draft for the same. */
  begin(...owner: (string | undefined)[]): void {
    const name = owner.join(' ');
    if (name !== this.owner) this.clear();
    this.owner = name;
  }

  change(details: Partial<Details>): void {
    this.entered.update((entered) => ({ ...entered, ...details }));
  }

  clear(): void {
    this.entered.set({});
  }
}
