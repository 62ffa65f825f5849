/** Whether a text contains what the user typed, in upper or lower case. An empty filter matches everything. */
export function matches(value: string | number | null, typed: string | undefined): boolean {
  return String(value ?? '')
    .toLowerCase()
    .includes((typed ?? '').trim().toLowerCase());
}

/** Whether a day lies between two others, of which either may be missing. */
export function isBetween(date: string | null, start: string | undefined, end: string | undefined): boolean {
  if (!start && !end) return true;
  return !!date && date.slice(0, 10) >= (start ?? '') && date.slice(0, 10) <= (end ?? '9999');
}

/** The choices that a filter offers: each text once, in alphabetical order. */
export function distinct(texts: string[]): string[] {
  return [...new Set(texts.filter(Boolean))].sort((a, b) => a.localeCompare(b));
}
