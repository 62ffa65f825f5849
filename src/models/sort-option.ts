import { SortDirection } from './sort-direction';

/** A choice of a "sort by" list: a field and a direction. */
export class SortOption {
  readonly sortField: string;
  readonly sortFieldForDisplay: string;

  constructor(
    [field, label]: readonly [field: string, label: string],
    readonly sortDirection: SortDirection,
  ) {
    this.sortField = field;
    this.sortFieldForDisplay = label;
  }

  /** Each field upwards, then downwards. */
  static createSortOptions(fields: readonly (readonly [field: string, label: string])[]): SortOption[] {
    return fields.flatMap((field) => [
      new SortOption(field, SortDirection.ASC),
      new SortOption(field, SortDirection.DESC),
    ]);
  }

  toString(): string {
    return `${this.sortDirection === SortDirection.ASC ? '↑' : '↓'} ${this.sortFieldForDisplay}`;
  }
}
