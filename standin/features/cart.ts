/*
 * Serves the cart: adding, changing, moving and removing lines, and choosing discount, payment and
 * shipping. The handlers keep no state of their own; they write Cart__c and Cart_Line__c rows to
 * the store and then call recount, whose cart goes into most of the replies. That order matters,
 * since a recount made before the write would miss the change. The checks and line builders
 * exported here also serve other features, such as the builder's own orders.
 */
import type { FastifyInstance } from 'fastify';
import {
  activeCart,
  addLine,
  cartContents,
  changeAccount,
  changeQuantity,
  linesOf,
  orderable,
  productLine,
  quotedLine,
  quoteLines,
  recount,
  shippingOptions,
  unitName,
} from '../carts';
import { filled, flag, list, number, oneOf, optional, own, record, shape, text, texts } from '../checks';
import { Refusal } from '../errors';
import type { Check, Org } from '../org';
import type { CartLine } from '../records';
import type { Row, Store } from '../store';
import { partSizes } from './data-api';

/**
 * Lines saved for later count too, since linesOf returns them along with the others.
 */
export const MAX_LINES = 250;
/** A real one puts 200 lines into a part, so that a long cart comes in two. */
const LINES_A_PART = 8;
const cartAndWebsite = { cartId: own('Cart__c'), websiteId: record('Website__c') };

/** What decides on the prices and stock that are shown beside products. */
export const displayContext = {
  profitCenterId: record('Profit_Center__c'),
  locationId: text,
  accountId: text,
  isCpnEnabled: optional(flag),
  showPrices: optional(flag),
  showColumn3Prices: optional(flag),
};

/** The body of every request that reads the cart for display. */
export const cartContext = { ...cartAndWebsite, ...displayContext };

/** Quantities come as numbers, or as the digits typed. */
export const quantity: Check<number> = (value, name, caller) =>
  typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : number(value, name, caller);

/**
 * Only the quantity is required, because an item can stand for a quote line, a catalog product or
 * something typed in by hand, and each brings different fields.
 */
const lineItem = shape({
  productId: optional(text),
  catalogNumber: optional(text),
  manufacturerCode: optional(text),
  costPerUnit: optional(number),
  costUnitOfMeasure: optional(text),
  quantity,
  partNumber: optional(text),
  partDescription: optional(text),
  isCustom: optional(flag),
  pbMatchupMfrCat: optional(text),
  quoteId: optional(own('Sales_Quote__c')),
  quoteLineId: optional(own('Sales_Quote_Line__c')),
});

/** What the product builder sends of a product that has no counterpart in the catalog. */
export const builtItem = shape({
  categoryName: filled,
  productGroupName: filled,
  productName: filled,
  productVariantName: optional(filled),
  selectedAttributes: texts,
  selectedQuantity: quantity,
  notes: text,
});

/**
 * A place on the reel without a wire can leave out its color, and reelLine then writes "no wire".
 */
const wire = shape({ wireNumberInReel: number, empty: flag, colorName: optional(text) });
const parallelReel = shape({ id: filled, reelName: filled, cellCount: number, wireValues: list(wire) });
const run = shape({ runNumber: number, wireCount: number, wires: list(wire), groundWire: optional(wire) });
/**
 * A single reel has runsValues where a parallel one has wireValues, and reelLine tells them apart
 * by that.
 */
const singleReel = shape({ id: filled, reelName: filled, runCount: number, runsValues: list(run) });

/** The active cart: its lines, what is saved for later, discounts, payment and shipping. */
export default function (_app: FastifyInstance, org: Org): void {
  const { apex } = org;
  partSizes.set('FROM Cart_Line__c WHERE Cart__c', LINES_A_PART);
  // The options are worked out from the recounted cart, so recount has to come first.
  const changed = (cart: Row<'Cart__c'>) => {
    const currentCart = recount(org.store, cart.Id);
    return { currentCart, shippingMatrixEntryWrappers: shippingOptions(org.store, currentCart) };
  };
  // Gives the whole cart for display. The shipping options are based on the cart that cartContents
  // returns, not on the row passed in, so the two parts of the reply agree.
  const loaded = (user: Row<'User'>, cart: Row<'Cart__c'>, origin: string) => {
    const contents = cartContents(org, user, cart, origin);
    return { ...contents, shippingMatrixEntryWrappers: shippingOptions(org.store, contents.currentCart) };
  };

  apex.post(
    '/CartLine',
    {
      cartId: own('Cart__c'),
      siteId: record('Website__c'),
      lineItems: list(lineItem),
      pbItemString: optional(text),
      singleReelString: optional(text),
      parallelReelString: optional(text),
    },
    ({ contact, user, body }) => {
      const { store } = org;
      const { cartId: cart, lineItems, pbItemString, singleReelString, parallelReelString } = body;
      // The builder's strings are parsed and checked before the cart is touched, so bad JSON fails
      // with no line added.
      const built = pbItemString && builtLine(builtItem(JSON.parse(pbItemString), 'pbItemString', { org, user }));
      // If both reel strings are sent, the single reel is taken and the parallel one is ignored.
      const reel = singleReelString
        ? reelLine('Single Reel', singleReel(JSON.parse(singleReelString), 'singleReelString', { org, user }))
        : parallelReelString &&
          reelLine('Parallel Reel', parallelReel(JSON.parse(parallelReelString), 'parallelReelString', { org, user }));
      // Each item is counted as a new line, even one that would join an existing line. With 248
      // lines in the cart, two items and a built product make 251 and are refused; with 247 they
      // make 250 and pass.
      if (linesOf(store, cart.Id).length + lineItems.length + (built || reel ? 1 : 0) > MAX_LINES)
        throw new Refusal(400, 'LIMIT_EXCEEDED', `A cart holds at most ${MAX_LINES} lines`);
      const accountOf = (line: Row<'Sales_Quote_Line__c'>) =>
        store.get('Sales_Quote__c', line.Sales_Quote__c)?.PC_Customer_Account__c;
      // One quote line of another account refuses the whole request. The test runs before the loop
      // below, so the other items are not added either.
      if (lineItems.some((item) => item.quoteLineId && accountOf(item.quoteLineId) !== contact.Active_Account__c))
        throw new Refusal(400, 'WRONG_ACCOUNT', 'A quote can be ordered only for the account that it was made for');
      for (const item of lineItems) {
        const product = store.get('Product', item.productId);
        // Quote lines and matchups get lines of their own, because joining would lose the quoted
        // price or the matchup.
        const mayJoin = product && !item.quoteLineId && !item.pbMatchupMfrCat;
        // A joined item only raises the quantity. The existing line keeps its own customer part
        // number and description.
        if (mayJoin && joinLine(store, cart.Id, product.Id, item.quantity)) continue;
        // A quote line goes before a product, and an item with neither becomes a line from the
        // typed fields. That line uses the catalog number as its name too, costs 0 if no price was
        // sent and counts as custom unless the request says otherwise.
        const line: Partial<CartLine> = item.quoteLineId
          ? quotedLine(store, item.quoteLineId)
          : product
            ? productLine(product, item.quantity)
            : {
                Is_Custom__c: item.isCustom ?? true,
                Product_Name__c: item.catalogNumber ?? null,
                Manufacturer_Code__c: item.manufacturerCode ?? null,
                Catalog_Number__c: item.catalogNumber ?? null,
                Cost_Per_Unit__c: item.costPerUnit ?? 0,
                Cost_Unit_of_Measure__c: unitName(item.costUnitOfMeasure),
              };
        // These fields come after the spread, so the quantity that was sent replaces the one on a
        // quoted line.
        addLine(store, cart.Id, {
          ...line,
          Quantity_Ordered__c: item.quantity,
          Customer_Part_Number__c: item.partNumber || null,
          Customer_Part_Description__c: item.partDescription || null,
          PB_Matchup_Mfr_Cat__c: item.pbMatchupMfrCat ?? null,
        });
      }
      // Built products and reels skip joinLine, since they have no product id to match on.
      if (built) addLine(store, cart.Id, built);
      if (reel) addLine(store, cart.Id, reel);
      return recount(store, cart.Id);
    },
  );

  apex.post(
    '/Mobile/QuoteAddAllItemsToCart',
    { quoteId: own('Sales_Quote__c'), websiteId: record('Website__c') },
    ({ user, contact, body }) => {
      const { store } = org;
      // The request names no cart, so the lines go to the user's active one.
      const cart = activeCart(store, user);
      // A quote can be ordered only for the account that it was made for.
      changeAccount(store, contact.Id, cart.Id, body.quoteId.PC_Customer_Account__c);
      // Quoted lines are added without joinLine, which keeps them apart from ordinary lines of the
      // same product.
      for (const line of quoteLines(store, body.quoteId)) addLine(store, cart.Id, line);
      return recount(store, cart.Id);
    },
  );

  apex.post('/Mobile/RetrieveCart', cartContext, ({ user, body, origin }) => loaded(user, body.cartId, origin));

  apex.post('/Mobile/RetrieveCartSavedItems', cartContext, ({ user, body, origin }) => {
    // The reply is cut down to three parts and, unlike that of RetrieveCart, has no shipping
    // options.
    const { lsiCartLines, currentCart, invalidProducts } = cartContents(org, user, body.cartId, origin, true);
    return { lsiCartLines, currentCart, invalidProducts };
  });

  apex.post(
    '/Mobile/RemoveCartItem',
    { cartLineId: own('Cart_Line__c'), ...cartAndWebsite, version: oneOf('1') },
    ({ body }) => {
      org.store.delete('Cart_Line__c', body.cartLineId.Id);
      return changed(body.cartId);
    },
  );

  apex.post('/Mobile/RemoveAllCartItems', cartAndWebsite, ({ body }) => {
    const { store } = org;
    // Lines saved for later survive the emptying.
    for (const line of linesOf(store, body.cartId.Id))
      if (!line.Is_Saved_For_Later__c) store.delete('Cart_Line__c', line.Id);
    // Without this the discount would still be on the cart when the next line is added.
    store.update('Cart__c', body.cartId.Id, { Discount__c: null });
    return recount(store, body.cartId.Id);
  });

  apex.post(
    '/Mobile/UpdateCartItemQuantity',
    { cartLineId: own('Cart_Line__c'), ...cartAndWebsite, quantity, version: oneOf('1') },
    ({ body }) => {
      setQuantity(body.cartLineId, body.quantity);
      return changed(body.cartId);
    },
  );

  // What gets stored is the answer of orderable, not the number that was sent. Both the single
  // update and CartProceedNext go through here, so they treat quantities alike.
  function setQuantity(line: Row<'Cart_Line__c'>, amount: number): void {
    changeQuantity(org.store, line, orderable(org.store, line, amount));
  }

  // One route moves a line both ways: saved true puts it aside, and false brings it back.
  apex.post('/Mobile/MoveCartLine', { ...cartAndWebsite, cartLineId: own('Cart_Line__c'), saved: flag }, ({ body }) => {
    org.store.update('Cart_Line__c', body.cartLineId.Id, { Is_Saved_For_Later__c: body.saved });
    return recount(org.store, body.cartId.Id);
  });

  apex.post('/Mobile/MoveAllCartLine', cartAndWebsite, ({ body }) => {
    for (const line of linesOf(org.store, body.cartId.Id))
      if (line.Is_Saved_For_Later__c) org.store.update('Cart_Line__c', line.Id, { Is_Saved_For_Later__c: false });
    return recount(org.store, body.cartId.Id);
  });

  apex.post(
    '/Mobile/PaymentMethod',
    { cartId: own('Cart__c'), paymentMethodId: oneOf('On Account', 'Credit Card'), websiteId: record('Website__c') },
    ({ user, body, origin }) => {
      // The payment method is stored first because the shipping options are worked out from the
      // cart that holds it.
      org.store.update('Cart__c', body.cartId.Id, { Payment_Method__c: body.paymentMethodId });
      const reply = loaded(user, recount(org.store, body.cartId.Id), origin);
      // The entries are sent twice, in their wrappers and bare, under two names.
      return { ...reply, shippingMatrixEntries: reply.shippingMatrixEntryWrappers.map(({ entry }) => entry) };
    },
  );

  apex.post(
    '/Mobile/CartUpdateShipping',
    { ...cartAndWebsite, shippingMatrixEntryId: record('Shipping_Matrix_Entry__c') },
    ({ body }) => {
      // An entry that doesn't allow customer carrier accounts clears the carrier and its number.
      // One that does leaves them as they were.
      const { Id: entry, Allow_Customer_Carrier_Account_Numbers__c: ownCarrier } = body.shippingMatrixEntryId;
      org.store.update('Cart__c', body.cartId.Id, {
        Shipping_Matrix_Entry__c: entry,
        ...(ownCarrier ? {} : { Carrier__c: null, Carrier_Account_Number__c: null }),
      });
      return recount(org.store, body.cartId.Id);
    },
  );

  apex.post(
    '/Mobile/CartProceedNext',
    {
      cart: shape({
        Id: own('Cart__c'),
        Payment_Method__c: oneOf('On Account', 'Credit Card'),
        Shipping_Matrix_Entry__c: record('Shipping_Matrix_Entry__c'),
        Carrier__c: optional(text),
        Carrier_Account_Number__c: optional(text),
      }),
      websiteId: record('Website__c'),
      showCarrierNumber: flag,
      lsiCartLinesJson: filled,
    },
    ({ body, user }) => {
      const { cart, showCarrierNumber } = body;
      // The whole list is checked before the first quantity is set, so one bad line leaves the
      // others unchanged.
      const sent = list(shape({ cartLine: shape({ Id: own('Cart_Line__c'), Quantity_Ordered__c: quantity }) }))(
        JSON.parse(body.lsiCartLinesJson),
        'lsiCartLinesJson',
        { org, user },
      );
      for (const { cartLine } of sent) setQuantity(cartLine.Id, cartLine.Quantity_Ordered__c);
      // The own check has replaced the id with its row, hence cart.Id.Id. A carrier or number that
      // is blank, or sent while showCarrierNumber is false, becomes null and overwrites what was
      // stored.
      org.store.update('Cart__c', cart.Id.Id, {
        Payment_Method__c: cart.Payment_Method__c,
        Shipping_Matrix_Entry__c: cart.Shipping_Matrix_Entry__c.Id,
        Carrier__c: (showCarrierNumber && cart.Carrier__c) || null,
        Carrier_Account_Number__c: (showCarrierNumber && cart.Carrier_Account_Number__c) || null,
      });
      return recount(org.store, cart.Id.Id);
    },
  );

  apex.post('/Mobile/ApplyCartDiscount', { cartId: own('Cart__c'), discountId: record('Discount__c') }, ({ body }) => {
    org.store.update('Cart__c', body.cartId.Id, { Discount__c: body.discountId.Id });
    // The reply is a bare word, so recount is called for its effect on the cart and not for its
    // result.
    recount(org.store, body.cartId.Id);
    return 'success';
  });

  apex.post('/Mobile/RemoveCartDiscount', { cartId: own('Cart__c') }, ({ body }) => {
    org.store.update('Cart__c', body.cartId.Id, { Discount__c: null });
    recount(org.store, body.cartId.Id);
    return 'success';
  });

  apex.post(
    '/Mobile/PhotoUpload',
    { cartId: own('Cart__c'), notes: optional(text), quantity, filename: filled, fileBody: filled },
    ({ body }) => {
      // The line comes first because the attachment points to it through ParentId.
      const line = addLine(org.store, body.cartId.Id, {
        Product_Name__c: 'Product from Photo',
        Is_Custom__c: true,
        Is_Attachment__c: true,
        Notes__c: body.notes || null,
        Quantity_Ordered__c: body.quantity,
      });
      // The type is judged by the end of the file name alone: png gives image/png, and any other
      // ending counts as JPEG.
      org.store.insert('Attachment', {
        Name: body.filename,
        ContentType: body.filename.endsWith('png') ? 'image/png' : 'image/jpeg',
        ParentId: line.Id,
        Body: body.fileBody,
      });
      return recount(org.store, body.cartId.Id);
    },
  );
}

/** The description names the choices as they were sent; the catalog number is the product's name. */
export function builtLine(item: ReturnType<typeof builtItem>): Partial<CartLine> {
  // Each choice brings its own leading comma, so a product without choices leaves no stray
  // separator. Category Wire, group Building and the choice Color: Red give "Category: Wire,
  // Group: Building, Color: Red".
  const chosen = Object.entries(item.selectedAttributes).map(([name, value]) => `, ${name}: ${value}`);
  return {
    Product_Name__c: [item.productName, item.productVariantName].filter(Boolean).join(', '),
    Catalog_Number__c: item.productName,
    Quantity_Ordered__c: item.selectedQuantity,
    Notes__c: item.notes || null,
    Is_Custom__c: true,
    PB_Item_Data__c: `Category: ${item.categoryName}, Group: ${item.productGroupName}${chosen.join('')}`,
    PB_Cart_Item_Group__c: item.categoryName,
  };
}

type Reel = ReturnType<typeof parallelReel> | ReturnType<typeof singleReel>;

/**
 * Describes a reel in one line of text. A single reel named A with two runs reads "A: Run 1: red,
 * no wire; Run 2: blue", with commas between wires and semicolons between runs.
 */
function reelLine(kind: string, reel: Reel): Partial<CartLine> {
  const colors = (wires: ReturnType<typeof wire>[]) => wires.map((each) => each.colorName || 'no wire').join(', ');
  const contents =
    'wireValues' in reel
      ? colors(reel.wireValues)
      : reel.runsValues.map((each) => `Run ${each.runNumber}: ${colors(each.wires)}`).join('; ');
  return {
    Product_Name__c: kind,
    Catalog_Number__c: kind.toLowerCase(),
    Is_Custom__c: true,
    Wire_Reel_Id__c: reel.id,
    PB_Item_Data__c: `${reel.reelName}: ${contents}`,
  };
}

/** A product that is added again joins its line, unless that line has a price or a purpose of its own. */
export function joinLine(store: Store, cartId: string, productId: string, more: number): boolean {
  // Lines from a quote, matchups and lines saved for later are passed over, and the first ordinary
  // line of the product is taken.
  const same = linesOf(store, cartId).find((line) => {
    const isSpecial = line.Sales_Quote__c || line.PB_Matchup_Mfr_Cat__c || line.Is_Saved_For_Later__c;
    return line.Product_ID__c === productId && !isSpecial;
  });
  // Adding 2 to a line of 3 sets it to 5. When no line fits, the cart is left alone and false
  // tells the caller to add one.
  if (same) changeQuantity(store, same, same.Quantity_Ordered__c + more);
  return !!same;
}
