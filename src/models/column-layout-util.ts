import type { AccordionItem } from './accordion-item';

export class ColumnLayoutUtil {
  /** The rows of items to show, where the items read down the first column and then down the second. */
  static packItemsIntoList(columns: number, ...items: AccordionItem[]): AccordionItem[][] {
    const shown = items.filter((item) => !('condition' in item) || item.condition);
    const rowCount = Math.ceil(shown.length / columns);
    const labelled = shown.map((item) => ({ ...item, key: item.label ?? item.key }));
    return labelled.slice(0, rowCount).map((_, row) => labelled.filter((_item, at) => at % rowCount === row));
  }
}
