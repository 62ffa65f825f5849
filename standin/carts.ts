/*
 * Keeps carts and their lines in the store: opens carts, fills them from the catalog or from
 * quotes, prices them and shapes them for display. Builders such as `productLine` and `quoteLines`
 * return partial lines, which `addLine` completes, places and totals. `lineTotal` is the one
 * formula for the price of a line, and `recount` sums it into the amounts stored on the cart.
 * Functions that change lines mostly leave the cart's amounts as they were, so `recount` has to
 * follow the last change. `cartContents` does this itself after removing lines whose product is
 * gone.
 */
import { Refusal } from './errors';
import type { Org } from './org';
import type { CartLine, Records } from './records';
import type { Row, Store } from './store';

/** Catalog prices name their unit by a letter, cart lines by a text. */
const units = {
  E: { name: 'each', size: 1 },
  C: { name: 'Per Hundred', size: 100 },
  M: { name: 'Per Thousand', size: 1000 },
};
/**
 * Keyed by the unit's text because that is what a cart line stores; `lineTotal` divides by the
 * size found here.
 */
const sizes = new Map(Object.values(units).map(({ name, size }) => [name, size]));
/**
 * A missing or unknown letter becomes 'each', so the price then counts for a single piece.
 */
export const unitName = (code: string | undefined) => units[code as keyof typeof units]?.name ?? 'each';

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
  Cost_Unit_of_Measure__c: 'each',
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

/**
 * The start values that `openCart` spreads first. With 'On Account' as payment, `recount` leaves
 * shipping at 0 even though a way to ship is chosen.
 */
const emptyCart = {
  Session_Id__c: null,
  Total_Cart_Lines__c: 0,
  Items_In_Cart__c: 0,
  Total_Cart_Items__c: 0,
  Subtotal__c: 0,
  Payment_Method__c: 'On Account',
  Shipping_Matrix_Entry__c: null,
  Carrier__c: null,
  Carrier_Account_Number__c: null,
  Discount__c: null,
  Discount_Amount__c: 0,
  Shipping__c: 0,
  Total__c: 0,
};

/** Opens a new cart, with the usual way to ship already chosen. */
export function openCart(store: Store, user: Row<'User'>, more: Partial<Records['Cart__c']> = {}): Row<'Cart__c'> {
  // The store must hold a website, since its Id is read below without a check. A default way to
  // ship may be absent; the cart then starts with null.
  const [website] = store.find('Website__c');
  const [usual] = store.find('Shipping_Matrix_Entry__c', (entry) => entry.Is_Default__c);
  // `more` is spread last, so a caller can override any value above it, the name and status
  // included. The number in the name grows with the carts in the store: with 3 of them the next is
  // CART-100444.
  return store.insert('Cart__c', {
    ...emptyCart,
    Name: `CART-${100_441 + store.find('Cart__c').length}`,
    Website__c: website.Id,
    Account__c: store.get('Contact', user.ContactId)?.Active_Account__c ?? null,
    Cart_Owner__c: user.Id,
    Status__c: 'Active',
    Shipping_Matrix_Entry__c: usual?.Id ?? null,
    ...more,
  });
}

/** Opens the cart after one that has been ordered or quoted; what was not `taken` waits in it. */
export function openNextCart(
  store: Store,
  user: Row<'User'>,
  cart: Row<'Cart__c'>,
  taken: (line: Row<'Cart_Line__c'>) => boolean,
): Row<'Cart__c'> {
  // The status of `cart` is not touched here. `activeCart` takes the first active cart it finds,
  // so the old one must have lost that status for the new one to be picked up.
  const next = openCart(store, user);
  // Lines saved for later move along whatever `taken` says. They keep their sort order, and
  // `addLine` later continues after the highest one.
  for (const line of linesOf(store, cart.Id))
    if (line.Is_Saved_For_Later__c || !taken(line)) store.update('Cart_Line__c', line.Id, { Cart__c: next.Id });
  // `openCart` wrote zeros, so the moved lines count only after this.
  return recount(store, next.Id);
}

/** Lets the user act for another account. What was quoted for the old one leaves the cart. */
export function changeAccount(store: Store, contactId: string, cartId: string, accountId: string | null): void {
  // Choosing the same account again must not cost the user the quoted lines, so nothing happens
  // then.
  if (store.get('Contact', contactId)?.Active_Account__c === accountId) return;
  store.update('Contact', contactId, { Active_Account__c: accountId });
  store.update('Cart__c', cartId, { Account__c: accountId });
  // This covers quoted lines saved for later as well. The cart's amounts still include the deleted
  // lines until the caller runs `recount`.
  for (const line of linesOf(store, cartId)) if (line.Sales_Quote__c) store.delete('Cart_Line__c', line.Id);
}

/**
 * The first match counts. Without an active cart the result is undefined at run time, so the user
 * needs to have one.
 */
export function activeCart(store: Store, user: Row<'User'>): Row<'Cart__c'> {
  return store.find('Cart__c', (cart) => cart.Cart_Owner__c === user.Id && cart.Status__c === 'Active')[0];
}

/** Puts a line at the end of a cart. Call `recount` after the last change to the cart. */
export function addLine(store: Store, cartId: string, line: Partial<CartLine>): Row<'Cart_Line__c'> {
  // The 0 gives an empty cart a first position of 1; without it the maximum of nothing would be
  // -Infinity. Lines saved for later count too, so orders 1, 2 and 5 lead to 6.
  const last = Math.max(0, ...linesOf(store, cartId).map((each) => each.Sort_Order__c));
  // Cart and position come last so that `line` cannot override them.
  const filled = { ...emptyLine, ...line, Cart__c: cartId, Sort_Order__c: last + 1 };
  // The total is worked out after the defaults are in, and replaces any total that came with
  // `line`.
  return store.insert('Cart_Line__c', { ...filled, Total_Cost__c: lineTotal(filled) });
}

/** What a cart line takes over from the catalog. */
export function productLine(product: Row<'Product'>, quantity: number): Partial<CartLine> {
  // Stock decides both the number and the indicator: a stocked product goes by its local catalog
  // number with 'S', another by its general one with 'N'. The line total is left to `addLine`.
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
    Cost_Unit_of_Measure__c: unitName(product.priceUnit),
    Quantity_Ordered__c: quantity,
  };
}

/** A line of a standard quote keeps its quoted price; a quote sold by the lot is one line with the quote's total. */
export function quoteLines(store: Store, quote: Row<'Sales_Quote__c'>): Partial<CartLine>[] {
  // The lot line names no quantity or unit, so `addLine` fills in 1 and 'each' and its total
  // equals the quote's. It has no product Id either, which keeps `dropUnavailable` from removing
  // it.
  if (isLotQuote(quote)) {
    const name = `Quote ${quote.SR_Num__c}`;
    const names = { Catalog_Number__c: name, Product_Name__c: name };
    return [{ ...names, Sales_Quote__c: quote.Id, Cost_Per_Unit__c: quote.Merchandise_Total__c }];
  }
  return quotedItems(store, quote.Id).map((line) => quotedLine(store, line));
}

/** The lines of a quote without the notes between them. */
export function quotedItems(store: Store, quoteId: string): Row<'Sales_Quote_Line__c'>[] {
  return store.find('Sales_Quote_Line__c', (line) => line.Sales_Quote__c === quoteId && !line.Is_Note__c);
}

/**
 * Catalog values go in first and the quote's quantity, price and unit overwrite them, so a later
 * catalog price does not change what was quoted. When no product is found, the spread adds nothing
 * and the line carries just the quote's fields.
 */
export function quotedLine(store: Store, line: Row<'Sales_Quote_Line__c'>): Partial<CartLine> {
  const product = store.get('Product', line.Product_ID__c);
  return {
    ...(product && productLine(product, line.Qty_Ordered__c)),
    Sales_Quote__c: line.Sales_Quote__c,
    Sales_Quote_Line__c: line.Id,
    Quantity_Ordered__c: line.Qty_Ordered__c,
    Cost_Per_Unit__c: line.Price__c,
    Cost_Unit_of_Measure__c: unitName(line.Price_Unit_Of_Measurement__c),
  };
}

/**
 * Either flag is enough; `quoteLines` and `cartContents` must agree on this, or a lot line would
 * be shown without its contents.
 */
const isLotQuote = (quote: Row<'Sales_Quote__c'>) => quote.Lot_Quote__c || quote.Is_Multi_Lot__c;

/**
 * Includes lines saved for later and promises no order; callers filter and sort as they need.
 */
export function linesOf(store: Store, cartId: string): Row<'Cart_Line__c'>[] {
  return store.find('Cart_Line__c', (line) => line.Cart__c === cartId);
}

/** An amount in dollars without fractions of a cent. */
export const cents = (amount: number) => Math.round(amount * 100) / 100;

/**
 * The price is per unit of measure, so 250 pieces at 45.50 'Per Hundred' cost 45.50 * 250 / 100 =
 * 113.75. An unknown unit divides by 1. Rounding comes last, after the division.
 */
export function lineTotal(
  line: Pick<CartLine, 'Cost_Per_Unit__c' | 'Cost_Unit_of_Measure__c' | 'Quantity_Ordered__c'>,
): number {
  return cents((line.Cost_Per_Unit__c * line.Quantity_Ordered__c) / (sizes.get(line.Cost_Unit_of_Measure__c) ?? 1));
}

/** Brings the cart's counts and amounts up to its lines and choices. */
export function recount(store: Store, cartId: string): Row<'Cart__c'> {
  const cart = store.get('Cart__c', cartId)!;
  // Lines saved for later add neither to the counts nor to the amounts.
  const lines = linesOf(store, cartId).filter((line) => !line.Is_Saved_For_Later__c);
  // Each line is rounded before adding, so the subtotal matches the line totals on display. The
  // outer `cents` removes the residue of binary addition, as in 0.1 + 0.2.
  const sum = (some: typeof lines) => cents(some.reduce((total, line) => total + lineTotal(line), 0));
  const subtotal = sum(lines);
  const percentage = store.get('Discount__c', cart.Discount__c)?.Discount_Percentage__c ?? 0;
  // Quoted lines get no discount. With 300 in the cart, 100 of it quoted, 10 percent takes off 20.
  const discount = cents((sum(lines.filter((line) => !line.Sales_Quote__c)) * percentage) / 100);
  const entry = store.get('Shipping_Matrix_Entry__c', cart.Shipping_Matrix_Entry__c);
  // On account, freight is billed with the order.
  const shipping = entry && lines.length && cart.Payment_Method__c === 'Credit Card' ? charge(entry, subtotal) : 0;
  // All three counts are numbers of lines, not of pieces: two lines of 50 pieces each give 2.
  const amounts = {
    Total_Cart_Lines__c: lines.length,
    Items_In_Cart__c: lines.length,
    Total_Cart_Items__c: lines.length,
    Subtotal__c: subtotal,
    Discount_Amount__c: discount,
    Shipping__c: shipping,
    Total__c: cents(subtotal - discount + shipping),
  };
  // Counting alone must not make the cart look changed: an order would be refused for it.
  const same = Object.entries(amounts).every(([name, amount]) => cart[name as keyof typeof amounts] === amount);
  return same ? cart : store.update('Cart__c', cartId, amounts);
}

/**
 * A flat rate ignores the subtotal, the minimum and the ceiling. Any value other than 'None' and
 * 'Flat Rate' is charged as a percentage.
 */
function charge(entry: Row<'Shipping_Matrix_Entry__c'>, subtotal: number): number {
  if (entry.Charges__c === 'None') return 0;
  if (entry.Charges__c === 'Flat Rate') return entry.Shipping_Charges_Flat_Rate__c ?? 0;
  const share = (subtotal * (entry.Shipping_Charges_Percent__c ?? 0)) / 100;
  // A ceiling applies only when it is switched on and has an amount; Infinity stands for no limit.
  const ceiling = entry.Has_Charge_Ceiling__c ? (entry.Charge_Ceiling__c ?? Infinity) : Infinity;
  // The ceiling is applied last and so beats the minimum: 5 percent of 100 is 5, a minimum of 10
  // raises it to 10, and a ceiling of 8 brings it down to 8.
  return cents(Math.min(Math.max(share, entry.Shipping_Charges_Minimum__c ?? 0), ceiling));
}

/** The ways to ship that an order's subtotal and payment allow, each with what it costs. */
export function shippingOptions(store: Store, cart: Pick<Row<'Cart__c'>, 'Subtotal__c' | 'Payment_Method__c'>) {
  // A subtotal equal to the minimum qualifies. Entries for account customers drop out just when
  // the payment is by credit card.
  return store
    .find('Shipping_Matrix_Entry__c', (entry) => entry.Is_Active__c && entry.Minimum_Subtotal__c <= cart.Subtotal__c)
    .filter((entry) => !entry.On_Account_Only__c || cart.Payment_Method__c !== 'Credit Card')
    .map((entry) => {
      // The cost is worked out for either payment, while `recount` puts it on the cart for credit
      // cards alone.
      const cost = charge(entry, cart.Subtotal__c);
      return { entry, label: cost ? `$${cost.toFixed(2)}` : 'No charge' };
    });
}

/** The lines as every screen shows them, the products that had to leave the cart, and what lot quotes consist of. */
export function cartContents(org: Org, user: Row<'User'>, cart: Row<'Cart__c'>, origin: string, saved = false) {
  const { store } = org;
  // Removal has to come before `recount` and before the lines are read, or the amounts and the
  // list would still contain products that are gone.
  const invalidProducts = dropUnavailable(store, cart.Id, saved);
  const currentCart = recount(store, cart.Id);
  // The user needs a permissions record, because `showPrices` is read from it without a check.
  const [permissions] = store.find('Portal_Permissions__c', (each) => each.User__c === user.Id);
  // `saved` picks one side of the cart, whereas `currentCart` describes the lines not saved. The
  // filter makes a new array, so sorting in place leaves the store's result alone.
  const lines = linesOf(store, cart.Id)
    .filter((line) => line.Is_Saved_For_Later__c === saved)
    .sort((a, b) => a.Sort_Order__c - b.Sort_Order__c);
  const lsiCartLines = lines.map((line) => shownLine(store, line, permissions.showPrices, origin));
  // A set, so that a quote with several lines in the cart is looked up once.
  const quotes = new Set(lines.map((line) => line.Sales_Quote__c).filter((id) => id !== null));
  return {
    currentCart,
    lsiCartLines,
    invalidProducts,
    anyItemsHidePrice: lsiCartLines.some((line) => !line.showPrices),
    quoteItemsMap: Object.fromEntries(
      [...quotes].filter((id) => isLotQuote(store.get('Sales_Quote__c', id)!)).map((id) => [id, lotGroups(store, id)]),
    ),
  };
}

/** Products that are no longer sold leave the cart when it is read, and are named once. */
function dropUnavailable(store: Store, cartId: string, saved: boolean) {
  // Looks just at the side being shown; the other side is cleared when it is read itself. Lines
  // without a product Id, such as lot quotes, stay.
  const gone = linesOf(store, cartId).filter(
    (line) => line.Is_Saved_For_Later__c === saved && line.Product_ID__c && !store.get('Product', line.Product_ID__c),
  );
  for (const line of gone) store.delete('Cart_Line__c', line.Id);
  return gone.map((line) => ({
    manufacturerCode: line.Manufacturer_Code__c,
    catalogNumber: line.Catalog_Number__c,
  }));
}

/**
 * Names and numbers come from the line as they were when it was added; price, stock on hand, lead
 * time and order steps come from the catalog as it is now. Without a product these fall back to 0
 * or null. The price the cart is charged is in `cartLine`, not in `price`. Custom lines hide their
 * price whatever the user may see.
 */
export function shownLine(store: Store, line: Row<'Cart_Line__c'>, showPrices: boolean, origin: string) {
  const product = store.get('Product', line.Product_ID__c);
  const quote = store.get('Sales_Quote__c', line.Sales_Quote__c);
  const [photo] = line.Is_Attachment__c ? store.find('Attachment', (each) => each.ParentId === line.Id) : [];
  return {
    cartLine: {
      ...line,
      Sales_Quote__r: quote
        ? {
            Id: quote.Id,
            SR_Num__c: quote.SR_Num__c,
            Line_Count__c: quote.Line_Count__c,
            Lot_Quote__c: quote.Lot_Quote__c,
            Is_Multi_Lot__c: quote.Is_Multi_Lot__c,
          }
        : null,
    },
    zuvProductId: line.Product_ID__c,
    productName: line.Product_Name__c,
    productShortDescription: line.Product_Description__c,
    manufacturer: line.Product_Manufacturer__c,
    manufacturerCatalog: product?.catalogNumber ?? line.Catalog_Number__c,
    manufacturerCode: line.Manufacturer_Code__c,
    catalogNumber: line.Catalog_Number__c,
    thumbnailUrl: line.Product_Image_URL__c ? origin + line.Product_Image_URL__c : null,
    attachmentImageId: photo?.Id ?? null,
    attachmentImage: photo ? `${origin}/servlet/servlet.FileDownload?file=${photo.Id}` : null,
    stock: line.Stock_Indicator__c === 'S',
    stockIndicator: line.Stock_Indicator__c,
    availability: product?.onHand ?? null,
    onHand: product?.onHand ?? null,
    averageLeadTime: product?.leadTime ?? null,
    price: product?.price ?? 0,
    priceUnitOfMeasure: product?.priceUnit ?? null,
    showPrices: showPrices && !line.Is_Custom__c,
    salesMinOrderQuantity: product?.minimum ?? null,
    soldInMultiples: product?.multiple ?? null,
    partNumber: line.Customer_Part_Number__c,
    partDescription: line.Customer_Part_Description__c,
    isCustom: line.Is_Custom__c,
  };
}

/**
 * Groups stand in the order in which their lots first appear. Lines without a lot share the group
 * 'Lot': lots A, none, A give A with two lines, then 'Lot' with one.
 */
function lotGroups(store: Store, quoteId: string) {
  const lots = new Map<string, Row<'Sales_Quote_Line__c'>[]>();
  for (const line of quotedItems(store, quoteId))
    lots.set(line.Lot__c ?? 'Lot', [...(lots.get(line.Lot__c ?? 'Lot') ?? []), line]);
  return [...lots].map(([lot, lines]) => ({
    lot,
    lines: lines.map((quoteLine) => ({ quoteLine })),
    total: cents(lines.reduce((total, line) => total + line.Ext_Price__c, 0)),
  }));
}

/**
 * Stores quantity and total together so that they cannot drift apart. It does not test the
 * quantity, which is the job of `orderable`, and the cart still needs `recount`.
 */
export function changeQuantity(store: Store, line: Row<'Cart_Line__c'>, Quantity_Ordered__c: number): void {
  const Total_Cost__c = lineTotal({ ...line, Quantity_Ordered__c });
  store.update('Cart_Line__c', line.Id, { Quantity_Ordered__c, Total_Cost__c });
}

/** Refuses a quantity below the product's minimum or between its multiples. */
export function orderable(store: Store, line: Row<'Cart_Line__c'>, quantity: number): number {
  const product = store.get('Product', line.Product_ID__c);
  // A line without a product gets 1 for both, so any whole number from 1 up passes.
  const { minimum = 1, multiple = 1 } = product ?? {};
  // Multiples count from the minimum, not from zero: with a minimum of 3 and a multiple of 2, the
  // quantities 3, 5 and 7 pass and 4 does not.
  if (Number.isInteger(quantity) && quantity >= minimum && (quantity - minimum) % multiple === 0) return quantity;
  throw new Refusal(400, 'INVALID_QUANTITY', `${quantity} of ${line.Catalog_Number__c} cannot be ordered`);
}
