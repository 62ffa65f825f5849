const looks: Record<string, string[]> = {
  good: ['shipped', 'ready for pickup', 'shipped on'],
  warn: ['pending approval', 'back ordered', 'split', 'partially shipped'],
  error: ['rejected', 'voided', 'canceled'],
};

/** The colour class of a state; one that is not known stays neutral. */
export function statusLook(status: string | undefined): string {
  return Object.keys(looks).find((look) => looks[look].includes(status?.toLowerCase() ?? '')) ?? '';
}
