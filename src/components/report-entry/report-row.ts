import type { Signal } from '@angular/core';
import type { SearchProduct } from '../../models/search-records';
import { StringUtil } from '../../models/string-util';

export interface ReportEntry {
  mfrCode?: string | null;
  catalogNumber?: string | null;
}

/** A line of a row; without a label its value stands out. */
export interface ReportLine {
  label?: string;
  value: string;
  classes?: string;
}

export interface ReportRow {
  title: string;
  left: ReportLine[];
  right: ReportLine[];
  /** What the row shows a picture of and opens. */
  product?: Signal<SearchProduct | undefined>;
}

export const line = (label: string, value: unknown): ReportLine => ({
  label,
  value: String(StringUtil.formatValueDisplay(value)),
});
/** Lines that are only there under a condition. */
export const when = (isShown: unknown, ...lines: ReportLine[]) => (isShown ? lines : []);
export const titleOf = ({ mfrCode, catalogNumber }: ReportEntry) => `${mfrCode ?? ''} ${catalogNumber ?? ''}`.trim();
