/** One label and its value in a section of a detail page. */
export interface AccordionItem {
  key?: string;
  /** Shown in place of `key`. */
  label?: string;
  /** A text may hold simple markup, such as line breaks. */
  value?: string | number | Date | null;
  /** "date", "link", or plain text. */
  type?: string;
  /** What a tap on a link does. */
  dest?: (() => unknown) | null;
  /** The value's colour: "secondary" or "danger". */
  classes?: string;
  tooltipText?: string;
  /** An item that has this member is shown only while it holds something. */
  condition?: unknown;
}
