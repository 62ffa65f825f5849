const looks: Record<string, string[]> = {
  good: ['shipped', 'ready for pickup', 'shipped on'],
  warn: ['pending approval', 'back ordered', 'split', 'partially shipped'],
  error: ['rejected', 'voided', 'canceled'],
};

/** The CSS class that colours a status; none for an unknown one. */
export function statusLook(status: string | undefined): string {
  return Object.keys(looks).find((look) => looks[look].includes(status?.toLowerCase() ?? '')) ?? '';
}
