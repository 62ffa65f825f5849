/** One label and its value in a section of a detail page. */
export interface AccordionItem {
  key?: string;
  /** Shown in place of `key`. */
  label?: string;
  value?: string | number | Date;
  /** "date", "link", or "markup" for a text of the catalog or the branch; anything else is text with line breaks. */
  type?: string;
  /** What a tap on a link does. */
  dest?: () => unknown;
  /** The value's colour: "secondary" for what is well, or "danger". */
  classes?: string;
  tooltipText?: string;
  /** An item that has this member is shown only while it holds something. */
  condition?: unknown;
}

/** Labels and their values, in the order given; a `Date` is shown as a day. */
export function accordionItems(values: Record<string, AccordionItem['value']>): AccordionItem[] {
  return Object.entries(values).map(([key, value]) => ({ key, value, ...(value instanceof Date && { type: 'date' }) }));
}
