import { type Signal, type WritableSignal, computed, linkedSignal, signal } from '@angular/core';

/** The values of a reference table by the labels of its three choices, the last of them a conductor size. */
export type ReferenceValues = Record<string, Record<string, Record<string, string>>>;

/** Reads a table written as it is printed: a row begins with its size, and "-" stands where there is no entry. */
export function readColumns(columns: string[], printed: string): Record<string, Record<string, string>> {
  const rows = printed
    .trim()
    .split('\n')
    .map((row) => row.trim().split(/\s+/));
  return Object.fromEntries(
    columns.map((column, index) => [
      column,
      Object.fromEntries(rows.map(([size, ...values]) => [size, values[index]]).filter(([, value]) => value !== '-')),
    ]),
  );
}

/** What a user has chosen in a reference table. Another first or second choice clears the size. */
export class ReferenceChoice {
  readonly first = signal('');
  readonly second = signal('');
  private readonly values = computed(() => this.table[this.first()]?.[this.second()] ?? {});

  readonly size: WritableSignal<string> = linkedSignal({ source: this.values, computation: () => '' });
  /** The sizes on offer: none before the first two choices are made. */
  readonly sizes: Signal<string[]> = computed(() => this.sizeOrder.filter((size) => size in this.values()));
  /** The value looked up, empty until all three are chosen. */
  readonly result: Signal<string> = computed(() => this.values()[this.size()] ?? '');

  constructor(
    private readonly table: ReferenceValues,
    private readonly sizeOrder: string[],
  ) {}
}
