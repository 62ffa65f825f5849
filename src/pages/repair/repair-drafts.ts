import type { AccountSummary } from '../../models/account-summary';
import type { Account } from '../../models/general-data';
import type { ProductSearchResult } from '../../models/product-search-result';
import type { ShippingMatrixEntryWrapper } from '../../models/shipping-matrix-entry-wrapper';
import { StringUtil } from '../../models/string-util';
import type { UserProfile } from '../../models/user-profile';
import { Draft } from '../../services/draft';
import type { QuoteLineItem } from '../quotes/quote';
import type { DeliveryDetails } from '../shipping/delivery-details';
import type { RepairQuote } from './repair-records';

/** The broken thing, and what the branch has to know to quote its repair. Days are texts like 2024-12-31. */
export interface RepairRequestDetails {
  /** Found by its bar code. */
  product?: ProductSearchResult;
  catalogNumber: string;
  serialNumber: string;
  manufacturerCode: string;
  notes: string;
  /** The address of its photo. */
  photo?: string;

  account: AccountSummary | null;
  name: string;
  phone: string;
  email: string;
  fax: string;
  additionalEmails: string;
  isRelatedToJob: boolean;
  jobName: string;
  orderRequiredByDate: string;
  quoteExpectedDate: string;
}

/** The product that was found, unless the user has typed another number or maker since. */
export function foundProduct({
  product,
  catalogNumber,
  manufacturerCode,
}: Partial<RepairRequestDetails>): ProductSearchResult | undefined {
  const isOther = (found?: string | null, typed?: string) => !!found && !StringUtil.lowercaseEqualsTrim(found, typed);
  const isOtherMaker = !!manufacturerCode?.trim() && isOther(product?.manufacturerCode, manufacturerCode);
  return isOtherMaker || isOther(product?.catalogNumber, catalogNumber) ? undefined : product;
}

/** A request for the quote of a repair. It belongs to the page on which it begins. */
export class RepairRequestDraft extends Draft<RepairRequestDetails> {}

export interface RepairTax {
  isDefaultTaxRate?: boolean;
  taxCode?: string;
  taxAmount?: number;
}

export interface RepairOrderDetails extends DeliveryDetails {
  quote: RepairQuote;
  /** What of the quote is ordered. */
  option: QuoteLineItem;
  shippingOption: ShippingMatrixEntryWrapper;
  /** Nothing while it isn't known for the option, the way to ship and the address. */
  tax: RepairTax;
  email: string;
  recipients: string;
  /** The quote's account, which pays. */
  account: Account;
  profile: UserProfile;
}

/** An order of what a quote offers. It belongs to the page of that quote. */
export class RepairOrderDraft extends Draft<RepairOrderDetails> {}
