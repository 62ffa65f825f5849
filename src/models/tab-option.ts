/** The features that a user can put on the tab bar; the values are the texts shown and stored. */
export enum TabOption {
  Orders = 'Orders',
  Quotes = 'Quotes',
  Invoices = 'Invoices',
  CreditMemos = 'Credit Memos',
  RequestedQuotes = 'Requested Quotes',
  Statements = 'Statements',
  FrequentlyPurchasedProducts = 'Frequently Purchased Products',
  RepairWarranty = 'Repair/Warranty',
  Jobs = 'Jobs',
  MyLists = 'My Lists',
  Account = 'Account',
  Contact = 'Contact',
  Discussions = 'Discussions',
  Resources = 'Resources',
  PayMyInvoices = 'Pay My Invoices',
  VMI = 'Vendor Managed Inventory',
}

/** One choice of the tab bar and the More menu. `page` names the page it opens, if it opens one. */
export interface PageWrapper<Page extends string = string> {
  page?: Page;
  icon: string;
  title: string;
  shortTitle?: string;
}
