import type { Signal } from '@angular/core';
import type { SearchProduct } from '../../models/search-records';
import { StringUtil } from '../../models/string-util';

export interface ReportEntry {
  mfrCode?: string;
  catalogNumber?: string;
}

export interface ReportLine {
  label?: string;
  value: string;
  /** "prose" for a text that is read as a whole; "status good" for the state of something. */
  classes?: string;
  /** The value is a text of the catalog, which may hold markup. */
  isMarkup?: boolean;
}

export interface ReportRow {
  title: string;
  /** What the product is. */
  description?: ReportLine;
  /** What the report is about, the most important first. It stands out, at the same place in every row. */
  figures: ReportLine[];
  lines: ReportLine[];
  /** Keeps a picture's place, also where the catalog has none. */
  isPictured?: boolean;
  /** What the row shows a picture of and opens. */
  product?: Signal<SearchProduct | undefined>;
}

export const line = (label: string, value: unknown): ReportLine => ({
  label,
  value: String(StringUtil.formatValueDisplay(value)),
});
export const prose = (label: string, value: unknown): ReportLine => ({ ...line(label, value), classes: 'prose' });
/** Lines that are only there under a condition. */
export const when = (isShown: unknown, ...lines: ReportLine[]) => (isShown ? lines : []);
export const titleOf = ({ mfrCode, catalogNumber }: ReportEntry) => `${mfrCode ?? ''} ${catalogNumber ?? ''}`.trim();
