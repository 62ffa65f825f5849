import type { Discount, LsiCartLine } from '../../models/cart';
import type { Contact } from '../../models/general-data';
import { ItemQuantityUtil } from '../../models/item-quantity-util';
import { StringUtil } from '../../models/string-util';

/** What is wrong with the line's quantity, in the words for the user; nothing when it can be ordered. */
export function quantityProblem(line: LsiCartLine): string | undefined {
  return ItemQuantityUtil.problem(line.cartLine.Quantity_Ordered__c, line.salesMinOrderQuantity, line.soldInMultiples);
}

export function hasItemWithNoPrice(lines: readonly LsiCartLine[]): boolean {
  return lines.some((line) => !line.cartLine.Sales_Quote__c && !Number(line.price));
}

/** Whether someone else has to approve the order before it is placed. */
export function requiresApproval(
  profileName: string | undefined,
  contact: Contact | undefined,
  subtotal: unknown,
  lines: readonly LsiCartLine[],
): boolean {
  if (profileName !== 'Partner Community User - Limited' || !contact?.Require_Approval_For_Web_Orders__c) return false;
  return (
    !!contact.Approval_Required_All__c ||
    Number.parseFloat(String(subtotal)) > Number.parseFloat(String(contact.Approval_Amount__c)) ||
    lines.some((line) => line.cartLine.Is_Custom__c)
  );
}

/** The discount whose code the user has typed, in whatever letters and with blanks around it. */
export function matchingDiscount(discounts: readonly Discount[], typed: string): Discount | undefined {
  return discounts.find((discount) => StringUtil.lowercaseEqualsTrim(discount.Discount_Code__c, typed));
}
