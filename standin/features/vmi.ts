/*
 * Handles stock that the distributor manages at a customer's: looking it up, setting its limits,
 * ordering, asking for quotes, scanning in and out, counting and keeping drafts. The checks turn
 * the account number into an account row that the caller may use. Submitted lines then pass
 * through `stocked`, which ties each to a stock row and validates all of them before a handler
 * writes anything. Orders, adjustments and counts change the stock row and add a movement for each
 * line, while a quote request leaves the stock row alone. Replies that show a product are formed
 * by `vmiProduct`.
 */
import type { FastifyInstance } from 'fastify';
import { stockIndicator } from '../catalog-search';
import { filled, flag, list, number, oneOf, optional, own, permissibleAccounts, record, shape, text } from '../checks';
import { refuse, Refusal } from '../errors';
import type { Caller, Check, Checked, Org } from '../org';
import { addSalesOrder } from '../sales-orders';
import { addMovement } from '../stock-movements';
import type { Row, Store } from '../store';
import { addItem, catalogItem, emptyRequest, submit } from '../quote-requests';

export { seedVmi as seedLast } from '../seed/vmi';

type Text = string | null;

/**
 * Merges these objects into the `Records` interface of the other module, so that store calls with
 * their names are typed. It has no effect at run time.
 */
declare module '../records' {
  interface Records {
    /** A product of which the distributor keeps stock at a customer's. */
    Vmi_Product__c: {
      PC_Customer_Account__c: string;
      Product_ID__c: string;
      /**
       * Must be a number written as text: `NewVmiProduct` converts the existing ones to numbers
       * and continues from the highest.
       */
      Item_Number__c: string;
      Customer_Part_Number__c: Text;
      Minimum_Quantity__c: number | null;
      Maximum_Quantity__c: number | null;
      /**
       * Scans add to it or take from it, not going below 0; a cycle count replaces it.
       */
      Available_Quantity__c: number;
      /**
       * Raised by the quantity of each line of a submitted order.
       */
      On_Order_Quantity__c: number;
      Bin_Location__c: Text;
      /** Replies name it by this instead of its id. */
      Shown_Id__c?: '' | null;
      /** Nobody has filled in more than its item number and how much is there. */
      Is_Bare__c?: boolean;
    };
    /** What the forms for an account's stock begin with. */
    Vmi_Settings__c: {
      /**
       * The save handler looks for a row of this account before it inserts one, which keeps it to
       * one row per account.
       */
      PC_Customer_Account__c: string;
      jobName: Text;
      poNumber: Text;
      employeeNumber: Text;
      notes: Text;
    };
    /** An order that a user goes on with later, as a JSON text. */
    Draft_Order__c: { OwnerId: string; Content__c: string };
  }
}

/** The number of one of the user's accounts with managed stock; the handler gets the account. */
export const vmiAccount: Check<Row<'PC_Customer_Account__c'>> = (value, name, { org, user }) => {
  // Relies on a permissions row for the user.
  const [permissions] = org.store.find('Portal_Permissions__c', (each) => each.User__c === user.Id);
  const account = permissibleAccounts(org, user).find((each) => each.PC_Account_Number__c === value);
  // Both switches must be on, the user's and the account's. An account that is not among the
  // permissible ones is undefined here and ends in the same refusal.
  if (permissions.isVmiEnabled && account?.Is_Vmi_Enabled__c) return account;
  return refuse(`${name} is not the number of an account of yours with managed stock`);
};

export const customerId: Check<string> = (value, name, { org, user }) => {
  const customer = org.store.get('Account', org.store.get('Contact', user.ContactId)?.AccountId);
  // Compares as text, so the customer number may come as a number or a string; the handler gets a
  // string either way.
  return customer?.ZUV_Customer_ID__c === String(value) ? String(value) : refuse(`${name} is not your customer number`);
};

export const location: Check<string> = (value, name, { org }) =>
  org.store.find('Profit_Center__c', (branch) => branch.PC_Location_Number__c === value).length
    ? (value as string)
    : refuse(`${name} is not the number of a branch`);

/**
 * Of these three, `accountNumber` is the one that changes its kind: handlers find the account row
 * under that name, not the number.
 */
const place = { locationNumber: location, customerId, accountNumber: vmiAccount };
const formValues = {
  poNumber: optional(text),
  jobNumber: optional(text),
  employeeNumber: optional(text),
  notes: optional(text),
};

/**
 * Neither `VMIProductId` nor `sku` is required here, because one of them is enough; `stocked`
 * decides whether the line leads to a stock row. It also tests the quantity, whose minimum depends
 * on the request.
 */
const lineMembers = {
  VMIProductId: optional(filled),
  sku: optional(text),
  QtyOrdered: number,
  lineNotes: optional(text),
};
const orderedLine = shape(lineMembers);
const adjustedLine = shape({ ...lineMembers, AdjustmentType: oneOf('ScanIn', 'ScanOut') });
/**
 * The members common to both kinds of line. `stocked` is generic over it, so adjustment lines keep
 * their `AdjustmentType`.
 */
type OrderedLine = ReturnType<typeof orderedLine>;

/** What `Draft_Order__c` keeps of a line: null where it has nothing. Other members are lost. */
const draftLineMembers = [
  ...['CatalogNumber', 'CusPartNum', 'Description', 'IsActive', 'ItemNum', 'MaximumQty', 'MfrCode', 'MinimumQty'],
  ...['Price', 'QtyAvailable', 'QtyOrdered', 'QtyReplenished', 'SpecificationUrl', 'StockIndicator', 'VMIProductId'],
  ...['VMIProjectId', 'VendorNum', 'isSelected', 'productQueryString', 'showPrices', 'thumbnailUrl'],
  ...['AdjustmentType', 'BinLocation', 'lineNotes', 'sku'],
];
/**
 * `??` replaces just null and undefined, so a quantity of 0 or a false `isSelected` survives in
 * the draft.
 */
const draftLine: Check<object> = (value) =>
  Object.fromEntries(draftLineMembers.map((member) => [member, (value as Record<string, unknown>)[member] ?? null]));
const catalogFilter = shape({
  pageNo: number,
  pageSize: number,
  catalogNumber: optional(text),
  mfrCode: optional(text),
  description: optional(text),
});
/**
 * Accepts digits alone, as a number or a text: 12 and '12' both give 12, while '', -1 and 1.5 are
 * refused.
 */
const wholeNumber: Check<number> = (value, name) =>
  /^\d+$/.test(String(value)) ? Number(value) : refuse(`${name} must be a whole number`);
const changedProduct = shape({
  VMIProductId: optional(text),
  ItemNum: text,
  MinimumQty: optional(wholeNumber),
  MaximumQty: optional(wholeNumber),
  CusPartNum: optional(text),
});
const requestedProduct = shape({
  catalogNumber: filled,
  mfrCode: text,
  minimumQty: wholeNumber,
  maximumQty: wholeNumber,
});
/**
 * Refuses null and plain values such as texts and numbers; what the object contains is not looked
 * at.
 */
const anyFields: Check<object> = (value, name) =>
  value instanceof Object ? value : refuse(`${name} must be an object`);

/**
 * Shared by creating and replacing a draft, so both store the same content. `customFields` is an
 * object here, unlike in the requests that submit stock, where it is a text.
 */
const draft = {
  products: list(draftLine),
  ...place,
  ...formValues,
  orderType: oneOf('Replenishment', 'Adjustment', 'Cycle Count'),
  flowType: oneOf('Scan', 'Browse'),
  customFields: anyFields,
};

/** The stock that the distributor looks after at its customers'. */
export default function (_app: FastifyInstance, org: Org): void {
  const { apex } = org;

  apex.post(
    '/Mobile/GetVmiPermissions',
    { pcLocationNumber: location, customerId, pcAccountNumber: vmiAccount },
    ({ body }) => vmiPermissions(org.store, body.pcAccountNumber),
  );

  // An account without saved settings gives undefined instead of an object of empty values.
  apex.post('/Mobile/VMISettingsRetrieve', { accountId: own('PC_Customer_Account__c') }, ({ body: { accountId } }) => {
    const [settings] = org.store.find('Vmi_Settings__c', (each) => each.PC_Customer_Account__c === accountId.Id);
    return settings && { ...settings, pcAccountId: accountId.Id };
  });

  apex.post(
    '/Mobile/VMISettingsSave',
    {
      accountId: own('PC_Customer_Account__c'),
      saveSetting: flag,
      jobName: optional(text),
      poNumber: optional(text),
      employeeNumber: optional(text),
      notes: optional(text),
      additionalEmails: optional(text),
    },
    ({ body: { accountId, jobName = null, poNumber = null, employeeNumber = null, notes = null } }) => {
      // Values that were not sent are null by now, so a save replaces all four and does not merge
      // them with the earlier ones.
      const values = { jobName, poNumber, employeeNumber, notes };
      const [settings] = org.store.find('Vmi_Settings__c', (each) => each.PC_Customer_Account__c === accountId.Id);
      if (settings) org.store.update('Vmi_Settings__c', settings.Id, values);
      else org.store.insert('Vmi_Settings__c', { PC_Customer_Account__c: accountId.Id, ...values });
      return 'success';
    },
  );

  apex.post(
    '/Mobile/GetVmiProducts',
    {
      locationId: location,
      accountId: vmiAccount,
      customerId,
      websiteId: record('Website__c'),
      serializedFilter: text,
    },
    (request) => {
      const { accountId, serializedFilter } = request.body;
      // The filter travels as JSON within a text, so the route's checks see just a string. Its
      // members are checked here by hand, which is why the caller has to be passed along.
      const filter = catalogFilter(JSON.parse(serializedFilter), 'serializedFilter', { org, user: request.user });
      const { pageNo, pageSize, catalogNumber = '', mfrCode = '', description = '' } = filter;
      // Finds the wanted text anywhere in the value, whatever the case. An empty filter matches
      // everything, since each string includes ''.
      const holds = (value: string, wanted: string) => value.toLowerCase().includes(wanted.trim().toLowerCase());
      const found = org.store.find('Vmi_Product__c', (stock) => {
        if (stock.PC_Customer_Account__c !== accountId.Id) return false;
        const product = org.store.get('Product', stock.Product_ID__c)!;
        const { makerCode, name } = product;
        return holds(product.catalogNumber, catalogNumber) && holds(makerCode, mfrCode) && holds(name, description);
      });
      // The total counts the matches before paging: with 45 found and a page size of 20, page 3
      // has 5 products and the total is still 45.
      return {
        TotalSearchResultsCount: found.length,
        VMIProducts: found
          .slice((pageNo - 1) * pageSize, pageNo * pageSize)
          .map((stock) => vmiProduct(org.store, stock, request)),
      };
    },
  );

  apex.post(
    '/Mobile/UpdateVMIQuantities',
    { product: text, pcAccountId: own('PC_Customer_Account__c'), websiteId: record('Website__c'), usersName: text },
    (request) => {
      const { product, pcAccountId } = request.body;
      const changed = changedProduct(JSON.parse(product), 'product', { org, user: request.user });
      // The id wins if one was sent; otherwise the item number is used. The account is tested in
      // both cases, so the id of another account's stock finds nothing.
      const [stock] = org.store.find(
        'Vmi_Product__c',
        (each) =>
          each.PC_Customer_Account__c === pcAccountId.Id &&
          (changed.VMIProductId ? each.Id === changed.VMIProductId : each.Item_Number__c === changed.ItemNum),
      );
      if (!stock) return refuse('The product is not in the stock of this account');
      // Replaces all three values: a limit that was left out is cleared, whereas 0 is kept. An
      // empty customer part number becomes null.
      const updated = org.store.update('Vmi_Product__c', stock.Id, {
        Minimum_Quantity__c: changed.MinimumQty ?? null,
        Maximum_Quantity__c: changed.MaximumQty ?? null,
        Customer_Part_Number__c: changed.CusPartNum || null,
      });
      return vmiProduct(org.store, updated, request);
    },
  );

  apex.post(
    '/Mobile/NewVmiProduct',
    { serializedQuickLines: text, locationId: location, customerId, accountNumber: vmiAccount },
    ({ user, body: { serializedQuickLines, accountNumber } }) => {
      const { store } = org;
      const lines = list(requestedProduct)(JSON.parse(serializedQuickLines), 'serializedQuickLines', { org, user });
      const isAt = (stock: Row<'Vmi_Product__c'>) => stock.PC_Customer_Account__c === accountNumber.Id;
      // Examines all lines before inserting one, because the request succeeds or fails as a whole.
      const found = lines.map((line) => {
        // Maker and catalog number are compared as one code, without punctuation or case: 'ab'
        // with '12-3' finds 'AB' with '123'.
        const isWanted = ({ makerCode, catalogNumber }: Row<'Product'>) =>
          compact(makerCode + catalogNumber) === compact(line.mfrCode + line.catalogNumber);
        const [product] = store.find('Product', isWanted);
        // For an unknown product the id compared is undefined, which matches no stock row, so such
        // a line is reported as not found and not also as already kept.
        const isKept = store.find(
          'Vmi_Product__c',
          (stock) => isAt(stock) && stock.Product_ID__c === product?.Id,
        ).length;
        const problems = {
          vmiErrors: isKept ? ['This product is already in your VMI catalog.'] : [],
          catalogOrCpnErrorMsgs: product ? [] : ['The product was not found in the catalog.'],
          quantityErrorMsgs: line.maximumQty ? [] : ['The maximum quantity must be greater than 0.'],
        };
        return { line, product, problems };
      });
      const refused = found.filter(({ problems }) => Object.values(problems).some(({ length }) => length));
      // The reply is keyed by maker and catalog number and names just the lines with problems.
      // Returning here keeps the valid lines of the same request from being inserted.
      if (refused.length)
        return Object.fromEntries(
          refused.map(({ line, problems }) => [`${line.mfrCode}||${line.catalogNumber}`, problems]),
        );
      // Read once before the loop, so the inserts do not shift the base and `at` alone tells the
      // new numbers apart: with 1040 as the highest, three lines get 1041, 1042 and 1043.
      const numbers = store.find('Vmi_Product__c').map((stock) => Number(stock.Item_Number__c));
      for (const [at, { line, product }] of found.entries())
        store.insert('Vmi_Product__c', {
          PC_Customer_Account__c: accountNumber.Id,
          Product_ID__c: product.Id,
          Item_Number__c: String(Math.max(...numbers) + 1 + at),
          Customer_Part_Number__c: null,
          Minimum_Quantity__c: line.minimumQty,
          Maximum_Quantity__c: line.maximumQty,
          Available_Quantity__c: 0,
          On_Order_Quantity__c: 0,
          Bin_Location__c: null,
        });
      return 'success';
    },
  );

  apex.post(
    '/Mobile/LookupVmiProduct',
    { customerId, locationId: location, accountId: vmiAccount, sku: text },
    (request) => {
      const { accountId, sku } = request.body;
      // A code that is not found is a normal answer here, with `inVMICatalog` false, and not a
      // refusal.
      const stock = findStock(org.store, accountId, sku);
      return { inVMICatalog: !!stock, vmiProduct: stock ? vmiProduct(org.store, stock, request) : null, sku };
    },
  );

  apex.post(
    '/Mobile/SubmitVmiOrder',
    { serializedProducts: text, ...place, ...formValues, version: oneOf('3'), customFields: optional(text) },
    ({ user, body }) => {
      const { store } = org;
      // A line that does not fit is refused here, before quantities, order or movements are
      // written.
      const lines = readLines({ org, user }, body.accountNumber, body.serializedProducts);
      // Reads the current row for each line, so that repeated products add up: with 5 on order,
      // lines of 3 and 4 for the same stock lead to 8 and then 12.
      for (const { stock, quantity } of lines)
        store.update('Vmi_Product__c', stock.Id, {
          On_Order_Quantity__c: latest(store, stock).On_Order_Quantity__c + quantity,
        });
      // The new number is derived from the highest existing one: after 5000 comes 5007.
      const last = Math.max(...store.find('Sales_Order__c').map((order) => Number(order.SR_Number__c)));
      // The order's notes and those of its lines are joined with line breaks, leaving out empty
      // ones; if nothing remains, the field is null.
      const { SR_Number__c } = addSalesOrder(
        store,
        body.accountNumber,
        0,
        lines.map(({ stock, quantity }) => [
          store.get('Product', stock.Product_ID__c)!,
          quantity,
          { Customer_Part_Number__c: stock.Customer_Part_Number__c },
        ]),
        {
          SR_Number__c: String(last + 7),
          Order_Source_Code__c: 'VMI',
          Status_Description__c: 'Open',
          Customer_PO_Number__c: body.poNumber ?? null,
          Job_Name__c: body.jobNumber ?? null,
          Placed_By__c: user.Id,
          Notes__c: [body.notes, ...lines.map(({ notes }) => notes)].filter(Boolean).join('\n') || null,
        },
      );
      // Follows the order because each movement carries its number. The form calls the job
      // `jobNumber`, while `backgroundOf` reads `jobName`, hence the renaming.
      for (const { stock, quantity, notes } of lines)
        addMovement(store, stock, {
          Type__c: 'Replenishment',
          Quantity__c: quantity,
          Web_Order__c: SR_Number__c,
          ...backgroundOf(user, { ...body, jobName: body.jobNumber }, notes),
        });
      return SR_Number__c;
    },
  );

  apex.post(
    '/Mobile/VmiRequestQuote',
    { serializedProducts: text, ...place, ...formValues, version: oneOf(null) },
    ({ user, body }) => {
      const { store } = org;
      const lines = readLines({ org, user }, body.accountNumber, body.serializedProducts);
      // The request is inserted first, since its items need its id, and submitted after they have
      // been added.
      const { Id } = store.insert('Quote_Request__c', {
        ...emptyRequest,
        CreatedById: user.Id,
        PC_Customer_Account__c: body.accountNumber.Id,
      });
      // The customer's part number and the line's notes come after the spread, so they win over
      // what `catalogItem` provides.
      for (const { stock, quantity, notes } of lines)
        addItem(store, Id, {
          ...catalogItem(store.get('Product', stock.Product_ID__c)!, quantity),
          Customer_Part_Number__c: stock.Customer_Part_Number__c,
          Notes__c: notes ?? null,
        });
      return submit(store, Id, {
        Items_Count__c: lines.length,
        Request_For_Quote_Contact_Name__c: user.Name,
        Customer_Email_Address__c: user.Email,
        Customer_Phone_Number__c: user.Phone,
        Job_Name__c: body.jobNumber ?? null,
        Notes__c: body.notes ?? null,
      }).Generated_Reference_ID__c;
    },
  );

  // The two requests below send the job as `jobName`, so the same check is registered under that
  // name.
  const { jobNumber: jobName, ...others } = formValues;
  const details = { ...place, ...others, jobName, customFields: optional(text) };

  apex.post(
    '/Mobile/VmiScanInOutAdjustmentCreate',
    { request: shape({ productsToOrder: list(adjustedLine), ...details }) },
    ({ user, body: { request } }) => {
      for (const { stock, quantity, notes, AdjustmentType } of stocked(
        org.store,
        request.accountNumber,
        request.productsToOrder,
      )) {
        // The quantity itself is at least 1; the direction comes from `AdjustmentType` alone.
        const change = AdjustmentType === 'ScanIn' ? quantity : -quantity;
        // What is taken is gone, whatever the records say of it.
        const Available_Quantity__c = Math.max(0, latest(org.store, stock).Available_Quantity__c + change);
        org.store.update('Vmi_Product__c', stock.Id, { Available_Quantity__c });
        // The movement records the full quantity typed, even where the stock stopped at 0: with 3
        // available and 5 taken, the stock becomes 0 and the movement says 5.
        addMovement(org.store, stock, {
          Type__c: AdjustmentType,
          Quantity__c: quantity,
          ...backgroundOf(user, request, notes),
        });
      }
      return 'success';
    },
  );

  apex.post(
    '/Mobile/VmiCycleCountCreate',
    { request: shape({ cycleCountLineItems: list(orderedLine), ...details }) },
    ({ user, body: { request } }) => {
      const { accountNumber, cycleCountLineItems } = request;
      // The 0 lowers the least quantity from 1, because an empty bin is a valid count.
      for (const { stock, quantity, notes } of stocked(org.store, accountNumber, cycleCountLineItems, 0)) {
        // A count replaces the quantity, so the current row need not be read again. If two lines
        // name the same product, the later one stands.
        org.store.update('Vmi_Product__c', stock.Id, { Available_Quantity__c: quantity });
        addMovement(org.store, stock, {
          Type__c: 'CycleCount',
          Quantity__c: quantity,
          ...backgroundOf(user, request, notes),
        });
      }
      return 'success';
    },
  );

  const ownDraft: Check<Row<'Draft_Order__c'>> = (value, name, { user }) => {
    const found = org.store.get('Draft_Order__c', value);
    // A draft of someone else is answered exactly like one that does not exist.
    if (found?.OwnerId === user.Id) return found;
    throw new Refusal(404, 'NOT_FOUND', `${name} is not the id of a draft of yours`);
  };
  // The check has turned the account number into a row; it is turned back here, so the stored text
  // holds the number that the client sent and can send again.
  const contentOf = ({ accountNumber, ...rest }: Checked<typeof draft>) =>
    JSON.stringify({ ...rest, accountNumber: accountNumber.PC_Account_Number__c });

  // `id` and `createdDate` come after the content, so the row's own values win over members of the
  // same name.
  apex.get('/Mobile/DraftOrders', ({ user }) =>
    org.store
      .find('Draft_Order__c', (each) => each.OwnerId === user.Id)
      .map((each) => ({ ...JSON.parse(each.Content__c), id: each.Id, createdDate: each.CreatedDate })),
  );
  apex.post('/Mobile/DraftOrders', draft, ({ user, body }) => {
    return org.store.insert('Draft_Order__c', { OwnerId: user.Id, Content__c: contentOf(body) }).Id;
  });
  // Takes `id` out of the body, so that it does not end up in the stored content. The new content
  // replaces the old one entirely.
  apex.put('/Mobile/DraftOrders', { ...draft, id: ownDraft }, ({ body: { id, ...content } }) => {
    return org.store.update('Draft_Order__c', id.Id, { Content__c: contentOf(content) }).Id;
  });
  // The body is the bare id and not an object with members, so the ownership check is called by
  // hand.
  apex.delete('/Mobile/DraftOrders', ({ user, body }) => {
    const { Id } = ownDraft(body, 'The id', { org, user });
    org.store.delete('Draft_Order__c', Id);
    return Id;
  });
}

/** What the customer may do with an account's stock, and what the forms for it ask. */
export function vmiPermissions(store: Store, account: Row<'PC_Customer_Account__c'>) {
  // One account setting hides both the limits and the quantity on order, while the available
  // quantity stays visible. Picking lists and text fields share one form, which is why 'Cost Code'
  // has an empty list of values.
  return {
    AccountNumber: account.PC_Account_Number__c,
    LocationNumber: account.PC_Location_Number__c,
    ZUVWEBCustomerId: store.get('Account', account.Customer__c)?.ZUV_Customer_ID__c,
    CPAllowReplenishment: true,
    CPAllowAdjustment: true,
    CPAllowCycleCount: true,
    HideMinMaxQty: !!account.Hides_Stock_Quantities__c,
    HideQtyOrdered: !!account.Hides_Stock_Quantities__c,
    HideQtyAvailable: false,
    CustomFields: {
      CustomFields: [
        {
          name: 'Truck',
          type: 'Pick List',
          values: ['Truck 1', 'Truck 2', 'Truck 3'],
          required: false,
          displayOrder: '1',
        },
        { name: 'Cost Code', type: 'Text Field', values: [], required: false, displayOrder: '2' },
      ],
    },
  };
}

/**
 * Brings codes into one form for comparison: 'ab-12/3' becomes 'AB123'. Null becomes ''.
 */
const compact = (code: string | null) => (code ?? '').replace(/[^a-z0-9]/gi, '').toUpperCase();

/** By any code that may stand on a bin or a box. */
function findStock(
  store: Store,
  account: Row<'PC_Customer_Account__c'>,
  sku: string,
): Row<'Vmi_Product__c'> | undefined {
  const wanted = compact(sku);
  // Absent codes compact to '' as well, so without this line a blank code would match the first
  // stock row that lacks one of its codes.
  if (!wanted) return undefined;
  const [found] = store.find('Vmi_Product__c', (stock) => {
    if (stock.PC_Customer_Account__c !== account.Id) return false;
    const { catalogNumber, localCatalogNumber, makerCode, upc } = store.get('Product', stock.Product_ID__c)!;
    const codes = [stock.Item_Number__c, stock.Customer_Part_Number__c, catalogNumber, localCatalogNumber, upc];
    // The maker and catalog number also count when written together, in addition to each single
    // code. The whole code must agree; a part of it is not enough.
    return [...codes, makerCode + catalogNumber].map(compact).includes(wanted);
  });
  return found;
}

function vmiProduct(
  store: Store,
  stock: Row<'Vmi_Product__c'>,
  { user, origin }: { user: Row<'User'>; origin: string },
) {
  // Prices depend on the user who asks, not on the account, so the same stock can look different
  // to two users.
  const [{ showPrices }] = store.find('Portal_Permissions__c', (each) => each.User__c === user.Id);
  const product = store.get('Product', stock.Product_ID__c)!;
  // Blanks the details taken from the catalog for a bare row, which then shows little more than
  // its own stock fields.
  const filledIn = <Value>(value: Value) => (stock.Is_Bare__c ? null : value);
  // Just an undefined `Shown_Id__c` falls back to the real id; null and '' are themselves what the
  // reply must show, so `??` or `||` would not do here.
  return {
    VMIProductId: stock.Shown_Id__c === undefined ? stock.Id : stock.Shown_Id__c,
    VMIProjectId: null,
    CatalogNumber: filledIn(product.catalogNumber),
    MfrCode: filledIn(product.makerCode),
    CusPartNum: stock.Customer_Part_Number__c,
    Description: filledIn(product.name),
    IsActive: true,
    ItemNum: stock.Item_Number__c,
    VendorNum: null,
    MinimumQty: stock.Minimum_Quantity__c,
    MaximumQty: stock.Maximum_Quantity__c,
    QtyAvailable: stock.Available_Quantity__c,
    QtyOrdered: stock.On_Order_Quantity__c,
    QtyReplenished: 0,
    Price: showPrices ? filledIn(product.price) : null,
    PriceUOM: filledIn(product.priceUnit),
    StockIndicator: filledIn(stockIndicator(product)),
    SpecificationUrl: product.name.includes('Conduit') ? `${origin}/specs/conduit.pdf` : null,
    BinLocation: stock.Bin_Location__c,
    isSelected: false,
    showPrices,
    productQueryString: null,
    thumbnailUrl: filledIn(product.image && origin + product.image),
  };
}

type Entered = Partial<Record<'jobName' | 'poNumber' | 'notes' | 'customFields', string>>;

/** Who has moved stock and what for. */
const backgroundOf = ({ Name }: Row<'User'>, entered: Entered, lineNotes?: string) => ({
  Created_By__c: Name,
  Job_Name__c: entered.jobName ?? null,
  PO_Number__c: entered.poNumber ?? null,
  Notes__c: entered.notes ?? null,
  Line_Notes__c: lineNotes ?? null,
  Custom_Fields__c: entered.customFields ?? null,
});

/**
 * Parses the text, checks its lines and ties them to stock rows in one step, for the two requests
 * that send their products as JSON.
 */
const readLines = (caller: Caller, account: Row<'PC_Customer_Account__c'>, products: string) =>
  stocked(caller.org.store, account, list(orderedLine)(JSON.parse(products), 'serializedProducts', caller));

/** An earlier line may have named the same product by another of its codes. */
const latest = (store: Store, { Id }: Row<'Vmi_Product__c'>) => store.get('Vmi_Product__c', Id)!;

/** A line names its product by id or, scanned without a connection, by its code alone. */
function stocked<Line extends OrderedLine>(
  store: Store,
  account: Row<'PC_Customer_Account__c'>,
  lines: Line[],
  least = 1,
) {
  if (!lines.length) refuse('At least one product is needed');
  return lines.map((line) => {
    const { VMIProductId, sku = '', QtyOrdered: quantity, lineNotes: notes } = line;
    const known = store.get('Vmi_Product__c', VMIProductId);
    // An id that is unknown or belongs to another account is not refused at once; the line gets a
    // second chance by its code, within this account.
    const stock = known?.PC_Customer_Account__c === account.Id ? known : findStock(store, account, sku);
    if (!stock) return refuse(`${sku || VMIProductId} is not in the account's managed stock`);
    // With the usual minimum of 1, quantities of 0, -2 and 1.5 are refused; a cycle count passes 0
    // as `least` and accepts the first of them.
    if (!Number.isInteger(quantity) || quantity < least)
      refuse(`${sku}: the quantity must be a whole number of at least ${least}`);
    // Spreads the line so that members beyond the common ones, such as `AdjustmentType`, reach the
    // handler.
    return { ...line, stock, quantity, notes };
  });
}
