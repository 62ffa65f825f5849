/*
 * Pins down the rules for quantities, prices, approval and discount codes, and how a list of cart
 * lines treats typed quantities across reloads. The table tests feed one rule with rows of input
 * and expected result. The last test is one sequence on one list, so its steps depend on their
 * order.
 */
import type { LsiCartLine } from '../../models/cart';
import type { CartLine, Contact } from '../../models/general-data';
import { CartLines } from './cart-lines';
import { hasItemWithNoPrice, matchingDiscount, quantityProblem, requiresApproval } from './cart-rules';

/**
 * The extra values fill the outer line, yet the custom flag and the quote are copied into cartLine
 * as well, because the rules read them there. cartLine comes after the spread, so one passed in
 * the extras is overridden.
 */
const line = (
  Id: string,
  Quantity_Ordered__c: number | string,
  more: Partial<LsiCartLine & CartLine> = {},
): LsiCartLine => ({
  ...more,
  cartLine: { Id, Quantity_Ordered__c, Is_Custom__c: more.Is_Custom__c, Sales_Quote__c: more.Sales_Quote__c },
});
const byFives = { salesMinOrderQuantity: 10, soldInMultiples: 5 };
const tooFew = 'Please enter a quantity greater than zero.';
const notByFive = 'Product must be purchased in multiples of 5 at a minimum quantity of 10';

it.each([
  ['', tooFew],
  ['0', tooFew],
  [15, undefined],
  ['15', undefined],
  [12, notByFive],
  [5, notByFive],
])('a quantity of "%s"', (quantity, problem) => {
  expect(quantityProblem(line('1', quantity, byFives))).toBe(problem);
});

const limited = 'Partner Community User - Limited';
const upTo500 = { Require_Approval_For_Web_Orders__c: true, Approval_Amount__c: 500 };
// With no amount, parseFloat gives NaN and the comparison is false, so even 9999 needs no
// approval. The last two rows hold a custom line and still expect false, as profile and contact
// flag are tested first.
it.each<[string, string, Partial<Contact>, number, boolean, boolean]>([
  ['over the amount', limited, upTo500, 500.01, false, true],
  ['at the amount', limited, upTo500, 500, false, false],
  ['a custom line', limited, upTo500, 1, true, true],
  ['all orders', limited, { ...upTo500, Approval_Required_All__c: true }, 1, false, true],
  ['no amount', limited, { ...upTo500, Approval_Amount__c: undefined }, 9999, false, false],
  ['another profile', 'Partner Community User - Standard', upTo500, 9999, true, false],
  ['a trusted contact', limited, { Approval_Amount__c: 500 }, 9999, true, false],
])('approval: %s', (_, profile, contact, subtotal, Is_Custom__c, needed) => {
  const lines = [line('1', 1, { Is_Custom__c })];
  expect(requiresApproval(profile, { Id: 'c', ...contact }, subtotal, lines)).toBe(needed);
});

it('misses the price of catalog lines only', () => {
  expect(hasItemWithNoPrice([line('1', 1, { price: 0, Sales_Quote__c: 'q' }), line('2', 1, { price: 3 })])).toBe(false);
  expect(hasItemWithNoPrice([line('1', 1)])).toBe(true);
});

it('finds a discount whatever the letters and blanks around it', () => {
  const discounts = [{ Id: '1' }, { Id: '2', Discount_Code__c: 'Spring5' }];
  expect(matchingDiscount(discounts, ' sPRING5 ')?.Id).toBe('2');
  expect(matchingDiscount(discounts, ' ')).toBeUndefined();
});

it('keeps a typed quantity over a reload until the cart has it', () => {
  const lines = new CartLines();
  const shown = () => lines.all().map(({ cartLine }) => cartLine.Quantity_Ordered__c);
  lines.take([line('1', 10, byFives), line('2', 20)]);
  lines.type('1', 12);
  expect(lines.check()).toBe(notByFive);
  lines.take([line('1', 10, byFives), line('2', 21)]);
  expect([shown(), [...lines.errors()]]).toEqual([[12, 21], ['1']]);

  // While 15 is on its way the user types on.
  lines.type('1', 150);
  // The stored 15 is no longer what was typed, so 150 has to survive the next reload.
  lines.saved('1', 15);
  expect(lines.check()).toBeUndefined();
  lines.take([line('1', 15, byFives)]);
  expect(shown()).toEqual([150]);
  lines.saved('1', 150);
  lines.take([line('1', 155, byFives)]);
  expect([shown(), lines.unsaved()]).toEqual([[155], []]);
});
