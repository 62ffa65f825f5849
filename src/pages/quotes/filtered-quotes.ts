import { FilteredList } from '../../components/long-list/filtered-list';
import type { AccountSummary } from '../../models/account-summary';
import type { QuoteListFilter, QuoteRequestListFilter } from './quote-filters';

/** A list of quotes or of requests for them, the newest first; it can begin with those of one account. */
export function filteredQuotes<Row extends { id: string }, Filter extends QuoteListFilter | QuoteRequestListFilter>(
  ask: (page: number, filter: Filter) => Promise<Row[]>,
  firstAccount?: () => Promise<AccountSummary | null | undefined>,
) {
  const none = { sortDir: 'DESC' } as Filter;
  return new FilteredList(
    async ({ page }, filter: Filter) => ({ rows: await ask(page, filter), isEndless: true }),
    { none, first: firstAccount && (async () => ({ ...none, account: await firstAccount() })) },
    (quote) => quote.id,
  );
}
