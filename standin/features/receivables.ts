/*
 * Serves what customers owe and get back: billed orders as invoices, credit memos, monthly
 * statements as PDF, and a sign-on to a payment page. The two paper lists turn their differently
 * named request fields into one filter and share a function that keeps to the user's accounts,
 * filters, sorts and pages. A statement holds just an account and a month; its entries are worked
 * out from invoices and memos when the document is requested. The sign-on hands a ticket from one
 * route to the next through a map in memory.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { cents } from '../carts';
import { day, demand, flag, number, oneOf, optional, own, permissibleAccounts, record, text } from '../checks';
import { Refusal } from '../errors';
import { isBetween, matches } from '../filters';
import { messagePage } from '../login-page';
import type { Caller, Check, Org } from '../org';
import { pdf } from '../pdf';
import { seedReceivables } from '../seed/receivables';
import { isBilled } from '../sales-orders';
import type { Row, Store } from '../store';
import type { SalesOrder, SalesOrderLine } from './orders';

type Text = string | null;

/**
 * Adds these objects to the shared Records type, so that Row and the store's methods know their
 * fields by name.
 */
declare module '../records' {
  interface Records {
    Credit_Memo__c: CreditMemo;
    Credit_Memo_Line__c: CreditMemoLine;
    Customer_Statement__c: { Account__c: string; Month_Number__c: number; Year__c: number };
  }
}

/** What a customer gets back for goods that were returned. */
interface CreditMemo extends Pick<
  SalesOrder,
  | 'SR_Number__c'
  | 'PC_Customer_Account__c'
  | 'Created_On__c'
  | 'Customer_PO_Number__c'
  | 'Job_Name__c'
  | 'Merchandise_Total__c'
  | 'Service_Charges__c'
  | 'Ship_Charges__c'
  | 'Order_Tax_Amount__c'
  | 'Order_Total__c'
  | 'Ship_Date__c'
  | 'Ship_Method__c'
  | 'Outside_Sales_Person_Number_Text__c'
> {
  Reason__c: string;
  Disposition_Code__c: string;
  Payment_Type__c: Text;
  Ship_Pay_Type__c: Text;
  Written_By_Name__c: Text;
  Bill_To_Address_Line_1__c: string;
  Bill_To_Address_Line_2__c: Text;
  Bill_To_Address_City__c: string;
  Bill_To_Address_State__c: string;
  Bill_To_Address_Zip__c: string;
}

/** Its discount is in percent: 2 is two percent. */
interface CreditMemoLine extends Omit<SalesOrderLine, 'Sales_Order__c' | 'WMS_Ship_Qty__c' | 'ZUVweb_JM_Line_ID__c'> {
  /**
   * Links the line to its memo, in place of the omitted Sales_Order__c.
   */
  Credit_Memo__c: string;
  Local_Manufacturer_Code__c: Text;
  /** The line of the order whose goods came back. */
  ZUVweb_Original_SO_Line_ID__c: Text;
}

/**
 * GetStatements takes a page number but no page size, so the size is fixed here.
 */
const STATEMENTS_PER_PAGE = 25;
/** Lines that fit on a statement's page. */
const MAX_ENTRIES = 30;

/** A month as the statement list sends it: 12/2024. It becomes 2024-12. */
const month: Check<string> = (value, name, caller) => {
  // With the year first, months sort as text in order of time and have the form that periodOf
  // gives: 03/2024 becomes 2024-03. A text that doesn't match, such as 3/2024 or 13/2024, leaves
  // year undefined and is refused.
  const [, digits, year] = /^(0[1-9]|1[0-2])\/(\d{4})$/.exec(text(value, name, caller)) ?? [];
  if (!year) throw new Refusal(400, 'INVALID_INPUT', `${name} must be a month like 12/2024`);
  return `${year}-${digits}`;
};

/**
 * Created_On__c is the one sort field accepted, so pageOf can sort by it without reading sortBy.
 */
const paged = { pageNumber: number, pageSize: number, sortBy: oneOf('Created_On__c'), sortDir: oneOf('ASC', 'DESC') };

/** Invoices (the billed sales orders), credit memos, monthly statements, and the sign-on to the payment site. */
export default function (app: FastifyInstance, org: Org): void {
  const { apex } = org;

  apex.post(
    '/Mobile/InvoicesList',
    {
      ...paged,
      invoiceFilter: optional(text),
      invoiceDateStart: optional(day),
      invoiceDateEnd: optional(day),
      invoiceTotalStart: optional(text),
      invoiceTotalEnd: optional(text),
      invoiceAccountFilter: optional(own('PC_Customer_Account__c')),
      invoiceCatalogNumberFilter: optional(text),
      invoicePoNumberFilter: optional(text),
      invoiceJobNameFilter: optional(text),
      approvedFilter: oneOf('', 'approved', 'notapproved'),
      invoiceDateBegin: optional(day),
      invoiceDateFinish: optional(day),
    },
    ({ user, body }) => {
      demand({ org, user }, 'showOrdersAndInvoices');
      // An empty approvedFilter keeps both kinds; 'notapproved' makes the inner comparison false
      // and so keeps orders whose Is_Approved__c is false. Two date ranges can apply at once:
      // Begin and Finish limit Invoice_Date__c here, while Start and End limit Created_On__c in
      // pageOf.
      const invoices = org.store
        .find('Sales_Order__c', (order) => isBilled(order))
        .filter((order) => !body.approvedFilter || order.Is_Approved__c === (body.approvedFilter === 'approved'))
        .filter((order) => isBetween(order.Invoice_Date__c, body.invoiceDateBegin, body.invoiceDateFinish));
      const sells = sellers('Sales_Order_Line__c', 'Sales_Order__c', body.invoiceCatalogNumberFilter);
      return pageOf({ org, user }, invoices, sells, body, {
        number: body.invoiceFilter,
        account: body.invoiceAccountFilter,
        dates: [body.invoiceDateStart, body.invoiceDateEnd],
        totals: [body.invoiceTotalStart, body.invoiceTotalEnd],
        poNumber: body.invoicePoNumberFilter,
        jobName: body.invoiceJobNameFilter,
      });
    },
  );

  apex.post(
    '/Mobile/CreditMemosList',
    {
      ...paged,
      memoFilter: optional(text),
      memoAccountFilter: optional(own('PC_Customer_Account__c')),
      memoDateStart: optional(day),
      memoDateEnd: optional(day),
      memoTotalStart: optional(text),
      memoTotalEnd: optional(text),
      memoCatalogNumberFilter: optional(text),
      memoPoNumberFilter: optional(text),
      memoJobNameFilter: optional(text),
    },
    ({ user, body }) => {
      demand({ org, user }, 'showCreditMemos');
      const sells = sellers('Credit_Memo_Line__c', 'Credit_Memo__c', body.memoCatalogNumberFilter);
      // The memos go in without regard to account; pageOf drops those outside the user's accounts.
      return pageOf({ org, user }, org.store.find('Credit_Memo__c'), sells, body, {
        number: body.memoFilter,
        account: body.memoAccountFilter,
        dates: [body.memoDateStart, body.memoDateEnd],
        totals: [body.memoTotalStart, body.memoTotalEnd],
        poNumber: body.memoPoNumberFilter,
        jobName: body.memoJobNameFilter,
      });
    },
  );

  apex.post(
    '/Mobile/CreditMemoDetail',
    { creditMemoId: own('Credit_Memo__c'), showOrdersAndInvoices: flag },
    ({ user, body: { creditMemoId: memo, showOrdersAndInvoices } }) => {
      demand({ org, user }, 'showCreditMemos');
      const { store } = org;
      const account = store.get('PC_Customer_Account__c', memo.PC_Customer_Account__c)!;
      const lines = store.find('Credit_Memo_Line__c', (line) => line.Credit_Memo__c === memo.Id);
      // The invoice numbers are looked up only if the request sets showOrdersAndInvoices;
      // otherwise the answer holds an empty object in their place.
      return {
        creditMemo: {
          ...memo,
          PC_Customer_Account__r: {
            PC_Account_Number__c: account.PC_Account_Number__c,
            Is_Display_Net_Total_Prices__c: account.Account_Type__c === 'Job',
          },
        },
        reason: memo.Reason__c,
        memoLines: lines.map((line) => ({ line, isNote: line.Is_Note__c })),
        orderLineOrderDetails: showOrdersAndInvoices ? invoicesOf(store, lines) : {},
      };
    },
  );

  apex.post(
    '/Mobile/GetStatements',
    {
      websiteId: record('Website__c'),
      filterAccountId: optional(own('PC_Customer_Account__c')),
      startMonthYear: optional(month),
      endMonthYear: optional(month),
      sortBy: oneOf('Year__c', 'Account__r.Account_Number_for_Display__c', 'Account__r.Account_Name__c'),
      sortDir: oneOf('ASC', 'DESC'),
      pageNumber: number,
    },
    ({ user, body }) => {
      demand({ org, user }, 'showStatements');
      const accounts = new Map(permissibleAccounts(org, user).map((account) => [account.Id, account]));
      const sign = body.sortDir === 'ASC' ? 1 : -1;
      // When sorting by Year__c, each statement gets the same empty text, so the texts tie and the
      // period alone decides.
      const sortText = (statement: Row<'Customer_Statement__c'>) => {
        const account = accounts.get(statement.Account__c)!;
        if (body.sortBy === 'Year__c') return '';
        return body.sortBy === 'Account__r.Account_Name__c'
          ? account.Account_Name__c
          : account.Account_Number_for_Display__c;
      };
      // The direction applies to the chosen field. When sorting by account name or number,
      // statements with the same text come newest first in either direction, because the period is
      // then compared with -1. With Year__c the period follows sortDir: ASC puts 2024-02 before
      // 2024-11.
      return org.store
        .find('Customer_Statement__c', ({ Account__c }) => accounts.has(Account__c))
        .filter(({ Account__c }) => !body.filterAccountId || Account__c === body.filterAccountId.Id)
        .filter((statement) => isBetween(periodOf(statement), body.startMonthYear, body.endMonthYear))
        .sort(
          (a, b) =>
            sign * sortText(a).localeCompare(sortText(b)) ||
            (body.sortBy === 'Year__c' ? sign : -1) * periodOf(a).localeCompare(periodOf(b)),
        )
        .slice((body.pageNumber - 1) * STATEMENTS_PER_PAGE, body.pageNumber * STATEMENTS_PER_PAGE)
        .map((statement) => {
          const { Account_Name__c, Account_Number_for_Display__c } = accounts.get(statement.Account__c)!;
          return { ...statement, Account__r: { Account_Name__c, Account_Number_for_Display__c } };
        });
    },
  );

  app.post<{ Querystring: { statementId?: string } }>(
    '/services/apexrest/CustomerStatementProxy',
    async ({ query, user }, reply) => {
      // The id comes in the query string of a plain route, not in a body described to apex.post,
      // so the check is called by hand. It turns the id into the statement's row.
      const statement = own('Customer_Statement__c')(query.statementId, 'statementId', { org, user });
      return reply.type('application/pdf').send(statementDocument(org.store, statement));
    },
  );

  // From ticket to user name. The two routes below share it: the first adds a ticket, the second
  // uses it up. It lives in memory, so open tickets end with the process.
  const tickets = new Map<string, string>();

  apex.post('/Mobile/Billtrust', { websiteId: record('Website__c') }, ({ user, origin }) => {
    demand({ org, user }, 'allowBilltrustSso');
    const ticket = randomUUID();
    tickets.set(ticket, user.Name);
    return `${origin}/invoice-payments?sessionId=${ticket}`;
  });

  /** The payment site. Each address works only once. */
  app.get<{ Querystring: { sessionId?: string } }>('/invoice-payments', async ({ query }, reply) => {
    const name = tickets.get(query.sessionId ?? '');
    // Deleted as soon as it is read, so loading the same address again finds no name and gets the
    // 403 page.
    tickets.delete(query.sessionId ?? '');
    const message = name
      ? `Signed in as ${name}. Choose the invoices to pay.`
      : 'Please sign in from the portal again.';
    return reply
      .code(name ? 200 : 403)
      .type('text/html; charset=utf-8')
      .send(messagePage(message));
  });

  /** The ids of the orders or credit memos with this catalog number; undefined if the filter names none. */
  function sellers<N extends 'Sales_Order_Line__c' | 'Credit_Memo_Line__c'>(
    object: N,
    parent: keyof Row<N>,
    catalogNumber: string | undefined,
  ): Set<unknown> | undefined {
    // Undefined means that no filter applies, whereas an empty Set means that no line matched, and
    // pageOf then finds nothing. The two must stay distinct.
    if (!catalogNumber?.trim()) return undefined;
    // Collects the parent's id from each matching line; a paper with several such lines is in the
    // Set once.
    return new Set(
      org.store.find(object, (line) => matches(line.Catalog_Number__c, catalogNumber)).map((line) => line[parent]),
    );
  }
}

/**
 * The common form into which both lists bring their request fields. Either end of a range may be
 * left open.
 */
interface PaperFilter {
  number?: string;
  account?: Row<'PC_Customer_Account__c'>;
  dates: [start?: string, end?: string];
  totals: [least?: string, most?: string];
  poNumber?: string;
  jobName?: string;
}

/** One page of the user's invoices or credit memos. */
function pageOf(
  { org, user }: Caller,
  papers: (Row<'Sales_Order__c'> | Row<'Credit_Memo__c'>)[],
  wanted: Set<unknown> | undefined,
  { pageNumber, pageSize, sortDir }: { pageNumber: number; pageSize: number; sortDir: string },
  filter: PaperFilter,
) {
  // Limits the papers to the user's accounts and later supplies the display number, so the lookup
  // at the end can't miss.
  const accounts = new Map(permissibleAccounts(org, user).map((account) => [account.Id, account]));
  const sign = sortDir === 'ASC' ? 1 : -1;
  // Paging must follow the sort, or a page would be cut from an unsorted list. The account's
  // number is added last, just for the rows of that page. The filters build new arrays, so sorting
  // doesn't reorder the array passed in.
  return papers
    .filter(({ PC_Customer_Account__c: account }) => accounts.has(account))
    .filter(({ PC_Customer_Account__c: account }) => !filter.account || account === filter.account.Id)
    .filter(({ Id }) => !wanted || wanted.has(Id))
    .filter((paper) => matches(paper.SR_Number__c, filter.number))
    .filter((paper) => matches(paper.Customer_PO_Number__c, filter.poNumber))
    .filter((paper) => matches(paper.Job_Name__c, filter.jobName))
    .filter((paper) => isBetween(paper.Created_On__c, ...filter.dates))
    .filter((paper) => paper.Order_Total__c >= amount(filter.totals[0], -Infinity))
    .filter((paper) => paper.Order_Total__c <= amount(filter.totals[1], Infinity))
    .sort((a, b) => sign * a.Created_On__c.localeCompare(b.Created_On__c))
    .slice((pageNumber - 1) * pageSize, pageNumber * pageSize)
    .map((paper) => {
      const { Account_Number_for_Display__c } = accounts.get(paper.PC_Customer_Account__c)!;
      return { ...paper, PC_Customer_Account__r: { Account_Number_for_Display__c } };
    });
}

/** Users type amounts as they like: "$1,250" is 1250. What is no amount finds nothing. */
function amount(typed: string | undefined, none: number): number {
  // A blank text gives the open end, -Infinity or Infinity, so that side of the range limits
  // nothing. Text such as abc becomes NaN, and both >= and <= are false against NaN, so no paper
  // passes.
  return typed?.trim() ? Number(typed.replace(/[$,\s]/g, '')) : none;
}

/** For each returned line of an order, the number of its invoice. */
function invoicesOf(store: Store, lines: Row<'Credit_Memo_Line__c'>[]) {
  // Lines for which no order line or no order is found drop out below instead of failing.
  const returned = lines.map((line) => store.get('Sales_Order_Line__c', line.ZUVweb_Original_SO_Line_ID__c));
  return Object.fromEntries(
    returned.flatMap((line) => {
      const order = store.get('Sales_Order__c', line?.Sales_Order__c);
      // The key is the id of the order's line, not of the memo's line. Two memo lines for the same
      // order line give the same key and the same value, so they end as one entry.
      return line && order ? [[line.Id, [{ SR_Number__c: order.SR_Number__c }]]] : [];
    }),
  );
}

function periodOf({ Year__c, Month_Number__c }: Row<'Customer_Statement__c'>): string {
  // Month 3 of 2024 gives 2024-03. Without the zero, 2024-1 as a prefix would also match dates in
  // October to December, and 2024-9 would sort after 2024-10.
  return `${Year__c}-${String(Month_Number__c).padStart(2, '0')}`;
}

/** What was billed and credited in the month. */
function statementDocument(store: Store, statement: Row<'Customer_Statement__c'>): Buffer {
  const period = periodOf(statement);
  const account = store.get('PC_Customer_Account__c', statement.Account__c)!;
  // Compares the start of a date such as 2024-03-15 with the period 2024-03. A null date belongs
  // to no month, so the sort below can rely on each entry having a date.
  const isOfMonth = (accountId: string, date: Text) => accountId === account.Id && !!date?.startsWith(period);
  // An order counts in the month of its Invoice_Date__c, a memo in the month of its Ship_Date__c.
  const invoices = store.find(
    'Sales_Order__c',
    (order) => isOfMonth(order.PC_Customer_Account__c, order.Invoice_Date__c) && isBilled(order),
  );
  const memos = store.find('Credit_Memo__c', (memo) => isOfMonth(memo.PC_Customer_Account__c, memo.Ship_Date__c));
  // Memos go in with a negative total, so one sum gives the balance: an invoice of 100.00 and a
  // memo of 30.00 leave 70.00.
  const entries = [
    ...invoices.map((order) => ({
      date: order.Invoice_Date__c,
      name: `Invoice ${order.SR_Number__c}`,
      total: order.Order_Total__c,
    })),
    ...memos.map((memo) => ({
      date: memo.Ship_Date__c,
      name: `Credit Memo ${memo.SR_Number__c}`,
      total: -memo.Order_Total__c,
    })),
  ].sort((a, b) => a.date!.localeCompare(b.date!));
  // With 34 entries, the first 30 are printed, followed by "and 4 more". The balance still sums
  // all 34.
  const more = entries.length - MAX_ENTRIES;
  return pdf(
    `Statement ${period}`,
    `${account.Account_Name__c}, account ${account.Account_Number_for_Display__c}`,
    '',
    ...entries.slice(0, MAX_ENTRIES).map(({ date, name, total }) => `${date}   ${name}   $${total.toFixed(2)}`),
    ...(more > 0 ? [`and ${more} more`] : []),
    '',
    `Balance $${cents(entries.reduce((sum, { total }) => sum + total, 0)).toFixed(2)}`,
  );
}

/** Needs the seed of the orders, which runs first because its file comes first in the alphabet. */
export function seed(org: Org): void {
  seedReceivables(org.store);
}
