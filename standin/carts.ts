import type { CartLine } from './records';
import type { Row, Store } from './store';

const sizes = { E: 1, C: 100, M: 1000 };

/** A cart line that holds nothing yet; every kind of line fills in what it knows. */
const emptyLine: Omit<CartLine, 'Cart__c' | 'Sort_Order__c'> = {
  Product_ID__c: null,
  Product_Name__c: null,
  Product_Description__c: null,
  Product_Image_URL__c: null,
  Product_Manufacturer__c: null,
  Manufacturer_Code__c: null,
  Catalog_Number__c: null,
  Stock_Indicator__c: null,
  Price_Source_Details__c: null,
  Cost_Per_Unit__c: 0,
  Cost_Unit_of_Measure__c: 'E',
  Total_Cost__c: 0,
  Quantity_Ordered__c: 1,
  Is_Saved_For_Later__c: false,
  Is_Custom__c: false,
  Is_Attachment__c: false,
  Customer_Part_Number__c: null,
  Customer_Part_Description__c: null,
  Notes__c: null,
  Sales_Quote__c: null,
  Sales_Quote_Line__c: null,
  Custom_Ordering_Fixture__c: null,
  Custom_Ordering_Fixture_Item__c: null,
  Wire_Reel_Id__c: null,
  PB_Cart_Item_Group__c: null,
  PB_Item_Data__c: null,
  PB_Matchup_Mfr_Cat__c: null,
};

/** Puts a line at the end of a cart. Call `recount` after the last change to the cart. */
export function addLine(store: Store, cartId: string, line: Partial<CartLine>): Row<'Cart_Line__c'> {
  const last = Math.max(0, ...linesOf(store, cartId).map((each) => each.Sort_Order__c));
  const filled = { ...emptyLine, ...line, Cart__c: cartId, Sort_Order__c: last + 1 };
  return store.insert('Cart_Line__c', { ...filled, Total_Cost__c: lineTotal(filled) });
}

/** What a cart line takes over from the catalog. */
export function productLine(product: Row<'Product'>, quantity: number): Partial<CartLine> {
  return {
    Product_ID__c: product.Id,
    Product_Name__c: product.name,
    Product_Description__c: product.shortDescription,
    Product_Image_URL__c: product.image,
    Product_Manufacturer__c: product.maker,
    Manufacturer_Code__c: product.makerCode,
    Catalog_Number__c: product.stocked ? product.localCatalogNumber : product.catalogNumber,
    Stock_Indicator__c: product.stocked ? 'S' : 'N',
    Price_Source_Details__c: 'Contract',
    Cost_Per_Unit__c: product.price,
    Cost_Unit_of_Measure__c: product.priceUnit,
    Quantity_Ordered__c: quantity,
  };
}

export function linesOf(store: Store, cartId: string): Row<'Cart_Line__c'>[] {
  return store.find('Cart_Line__c', (line) => line.Cart__c === cartId);
}

export function lineTotal(
  line: Pick<CartLine, 'Cost_Per_Unit__c' | 'Cost_Unit_of_Measure__c' | 'Quantity_Ordered__c'>,
): number {
  const size = sizes[line.Cost_Unit_of_Measure__c as keyof typeof sizes] ?? 1;
  return Math.round((line.Cost_Per_Unit__c * line.Quantity_Ordered__c * 100) / size) / 100;
}

/** Brings the cart's counts and subtotal up to its lines. */
export function recount(store: Store, cartId: string): Row<'Cart__c'> {
  const lines = linesOf(store, cartId).filter((line) => !line.Is_Saved_For_Later__c);
  const subtotal = lines.reduce((sum, line) => sum + lineTotal(line), 0);
  return store.update('Cart__c', cartId, {
    Total_Cart_Lines__c: lines.length,
    Items_In_Cart__c: lines.length,
    Total_Cart_Items__c: lines.length,
    Subtotal__c: Math.round(subtotal * 100) / 100,
  });
}
