/*
 * Answers requests for a page of quotes and for one quote with its lines. The list starts from the
 * accounts the user may see, narrows their quotes by the filters in the request, sorts them by
 * date and cuts out one page. The repair routes reuse both the list and the detail, so a change to
 * either answer shows there too.
 */
import { written } from '../apex';
import type { FastifyInstance } from 'fastify';
import { cents, quotedItems } from '../carts';
import { day, number, oneOf, optional, own, permissibleAccounts, text } from '../checks';
import { isBetween, matches } from '../filters';
import type { Checked, Org } from '../org';
import type { Row, Store } from '../store';

/** One page of a list. */
export function pageOf<T>(rows: T[], { pageNumber, pageSize }: { pageNumber: number; pageSize: number }): T[] {
  // Page numbers start at 1: page 2 with a size of 10 takes rows 10 to 19, counted from 0. A page
  // past the end is empty.
  return rows.slice((pageNumber - 1) * pageSize, pageNumber * pageSize);
}

export const quoteFilter = {
  pageNumber: number,
  pageSize: number,
  sortBy: oneOf('Quote_Date__c'),
  sortDir: oneOf('ASC', 'DESC'),
  quoteNumberFilter: optional(text),
  catalogNumberFilter: optional(text),
  jobNameFilter: optional(text),
  poNumberFilter: optional(text),
  dateRequestedStart: optional(day),
  dateRequestedEnd: optional(day),
  dueDateStart: optional(day),
  dueDateEnd: optional(day),
  accountIdFilter: optional(own('PC_Customer_Account__c')),
};

/** The branch's quotes. */
export default function (_app: FastifyInstance, org: Org): void {
  // False leaves out the quotes for repairs; RepairProcessedList passes true with the same filter.
  org.apex.post('/Mobile/QuoteList', quoteFilter, ({ user, body }) => written(listQuotes(org, user, body, false)));

  org.apex.post('/Mobile/QuoteDetail', { salesQuoteId: own('Sales_Quote__c') }, ({ body }) =>
    quoteDetail(org.store, body.salesQuoteId),
  );
}

/** One page of the quotes for the user's accounts: those for repairs, or all others. */
export function listQuotes(org: Org, user: Row<'User'>, body: Checked<typeof quoteFilter>, isRepair: boolean) {
  const { store } = org;
  // Serves both as the test of which quotes the user may see and as the lookup for the account
  // fields added at the end.
  const accounts = new Map(permissibleAccounts(org, user).map((account) => [account.Id, account]));
  const sells = ({ Id }: Row<'Sales_Quote__c'>) =>
    quotedItems(store, Id).some((line) => matches(line.Catalog_Number__c, body.catalogNumberFilter));
  const sign = body.sortDir === 'ASC' ? 1 : -1;
  // The filters make new arrays, so the sort doesn't reorder rows the store holds. The catalog
  // number comes last, as it looks up the lines of each quote that is left.
  const quotes = store
    .find(
      'Sales_Quote__c',
      (quote) => accounts.has(quote.PC_Customer_Account__c) && quote.Is_Repair_Warranty__c === isRepair,
    )
    .filter((quote) => !body.accountIdFilter || quote.PC_Customer_Account__c === body.accountIdFilter.Id)
    .filter((quote) => matches(quote.SR_Num__c, body.quoteNumberFilter))
    .filter((quote) => matches(quote.Job_Name__c, body.jobNameFilter))
    .filter((quote) => matches(quote.Customer_PO__c, body.poNumberFilter))
    .filter((quote) => isBetween(quote.Quote_Date_Converted__c, body.dateRequestedStart, body.dateRequestedEnd))
    .filter((quote) => isBetween(quote.Due_By_Date__c, body.dueDateStart, body.dueDateEnd))
    .filter((quote) => !body.catalogNumberFilter?.trim() || sells(quote))
    .sort((a, b) => sign * a.Quote_Date_Converted__c.localeCompare(b.Quote_Date_Converted__c))
    .map((quote) => {
      const { Id, Account_Number_for_Display__c } = accounts.get(quote.PC_Customer_Account__c)!;
      return {
        attributes: { type: 'Sales_Quote__c' },
        ...quote,
        PC_Customer_Account__r: { Id, Account_Number_for_Display__c },
      };
    });
  return pageOf(quotes, body);
}

export function quoteDetail(store: Store, quote: Row<'Sales_Quote__c'>) {
  const entry = (line: Row<'Sales_Quote_Line__c'>) => ({ line, isUnitHeader: false, isNote: line.Is_Note__c });
  const lines = store.find('Sales_Quote_Line__c', (line) => line.Sales_Quote__c === quote.Id);
  // A Set keeps the order of first appearance: lines in lots A, B, A give A, B, so A's two lines
  // come together under one header.
  const lots = [...new Set(lines.map((line) => line.Lot__c))];
  return {
    quote: {
      quote: {
        ...quote,
        Placed_By__r: quote.Placed_By__c ? { Name: store.get('User', quote.Placed_By__c)?.Name } : null,
      },
    },
    lines: quote.Is_Multi_Lot__c
      ? lots.flatMap((lot) => {
          const some = lines.filter((line) => line.Lot__c === lot);
          // Lines of 10.50 and 4.25 give a header of 14.75. The header is built here and is not a
          // stored line.
          const Ext_Price__c = cents(some.reduce((sum, line) => sum + line.Ext_Price__c, 0));
          return [
            { line: { Description__c: lot, Ext_Price__c }, isUnitHeader: true, isNote: false },
            ...some.map(entry),
          ];
        })
      : lines.map(entry),
  };
}
