/*
 * Holds the pages that can become tabs and resolves a title to its tab. Titles are the keys
 * throughout: a contact's choices are stored as strings, and the lookup turns them into the
 * entries that the tab bar draws. The defaults step in for choices that are incomplete or not
 * permitted.
 */
import { TabOption } from '../../models/tab-option';
import type { PageWrapper } from '../../models/tab-option';
import type { PlainPageName } from '../../services/navigation/page-names';

export type Tab = PageWrapper<PlainPageName>;

const option = (title: TabOption, page: PlainPageName | undefined, icon: string, shortTitle?: string): Tab => ({
  title,
  page,
  icon,
  shortTitle,
});

/** All that a user can put on the tab bar, in the order of the More menu. */
export const tabOptions: Tab[] = [
  option(TabOption.Orders, 'OrderListPage', 'zuv-orders'),
  option(TabOption.Quotes, 'QuoteListPage', 'zuv-quotes'),
  option(TabOption.Invoices, 'InvoiceListPage', 'zuv-invoices'),
  option(TabOption.CreditMemos, 'CreditMemoListPage', 'zuv-credit-memos'),
  option(TabOption.RequestedQuotes, 'QuoteRequestListPage', 'zuv-requested-quotes'),
  option(TabOption.Statements, 'StatementsListPage', 'zuv-statements'),
  option(TabOption.FrequentlyPurchasedProducts, 'FrequentlyPurchasedProductsPage', 'zuv-buy-again'),
  option(TabOption.RepairWarranty, 'RepairWarrantyHomePage', 'zuv-warranty'),
  option(TabOption.Jobs, 'JobListPage', 'zuv-jobs'),
  option(TabOption.MyLists, 'MyListsPage', 'zuv-bookmark'),
  option(TabOption.Account, 'AccountPage', 'zuv-person'),
  option(TabOption.Contact, 'ContactPage', 'zuv-call'),
  option(TabOption.Discussions, 'DiscussionListPage', 'zuv-chatbubbles'),
  option(TabOption.Resources, 'ResourcesPage', 'zuv-book'),
  option(TabOption.PayMyInvoices, undefined, 'zuv-dollar'),
  option(TabOption.VMI, 'VmiManagerLandingPage', 'zuv-vmi', 'VMI'),
];

/**
 * Stands apart from `tabOptions`, so the title lookup can't return it; the tab bar recognises it
 * by identity, so pass this object and not a copy.
 */
export const builder = {
  page: 'ProductConfigWrapperPage',
  title: 'Builder',
  icon: 'zuv-product-builder',
} satisfies Tab;

/**
 * None of these needs a permission, so they can replace a choice the user may not see: without
 * permissions, Orders, Account, Jobs becomes My Lists, Account, Contact.
 */
export const defaultTabs: string[] = [TabOption.MyLists, TabOption.Account, TabOption.Contact];

/**
 * Gives undefined for a title that is no option, which `tabChoice` turns into null.
 */
export function getPageWrapperFromTabTitle(title: string): Tab | undefined {
  return tabOptions.find((tab) => tab.title === title || tab.shortTitle === title);
}
