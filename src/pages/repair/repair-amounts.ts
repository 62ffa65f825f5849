import { formatAmount } from '../../models/amount';
import type { RepairOrderDetails } from './repair-drafts';

/** What is known of an order's amounts, for `<order-summary>`. Without a tax there is no total yet. */
export function orderAmounts({ option, tax }: Partial<RepairOrderDetails>) {
  const price = option?.extPrice ?? 0;
  return summary(option?.extPrice, tax?.taxAmount, tax && price + (Number(tax.taxAmount) || 0));
}

/** The same for a quote, whose options have no tax before one is ordered. */
export function quoteAmounts(price: number | undefined, tax: number | undefined) {
  return summary(price, tax, price === undefined ? undefined : price + (tax ?? 0));
}

function summary(price: number | undefined, tax: number | undefined, total: number | undefined) {
  const isKnown = typeof tax === 'number' && !Number.isNaN(tax);
  return {
    order: { Subtotal__c: price, Payment_Method__c: 'On Account', Total__c: total },
    tax: isKnown ? formatAmount(tax) : 'Calculated at Checkout',
  };
}
