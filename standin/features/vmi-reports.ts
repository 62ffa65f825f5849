/*
 * Builds the reports on managed stock from two sources: the stock rows of one account and the
 * movements recorded for it. The shared filter picks the account, the period and the page. Usage
 * and inventory go through `stockReport`, which starts from stock rows and sums their movements,
 * while the history and the scans start from the movements themselves. Nothing is written to the
 * store.
 */
import type { FastifyInstance } from 'fastify';
import { cents, lineTotal, unitName } from '../carts';
import { number, optional, own, record, text, day } from '../checks';
import { isBetween } from '../filters';
import type { Checked, Org } from '../org';
import type { Row } from '../store';

type Movement = Row<'Vmi_Movement__c'>;
type Stock = Row<'Vmi_Product__c'>;

/**
 * The filter that the four routes have in common. `own` hands over the account as a row, whose id
 * the queries below use.
 */
const members = {
  fromDateFilter: optional(day),
  toDateFilter: optional(day),
  accountFilter: own('PC_Customer_Account__c'),
  pageNumber: number,
  pageSize: number,
};
type Filter = Checked<typeof members>;

/**
 * Pages count from 1: page 2 of size 20 takes the rows at 20 to 39. A page past the end is empty.
 */
const page = <T>(rows: T[], { pageNumber, pageSize }: Filter) =>
  rows.slice((pageNumber - 1) * pageSize, pageNumber * pageSize);

/** What has happened to the stock that the distributor looks after. */
export default function (_app: FastifyInstance, org: Org): void {
  const { apex } = org;

  /** The latest first. */
  const movementsOf = (filter: Filter) =>
    org.store
      .find(
        'Vmi_Movement__c',
        (each) =>
          each.PC_Customer_Account__c === filter.accountFilter.Id &&
          isBetween(each.Moved_On__c, filter.fromDateFilter, filter.toDateFilter),
      )
      .sort((a, b) => b.Moved_On__c.localeCompare(a.Moved_On__c));

  // A movement carries the maker and catalog number instead of a product id, so the product is
  // found by that pair. The result is undefined if no product has both.
  const productOf = ({ Manufacturer_Code__c: maker, Catalog_Number__c: number }: Movement) =>
    org.store.find('Product', (each) => each.makerCode === maker && each.catalogNumber === number)[0];

  /** The products of an account's stock with what was moved of them. */
  function stockReport(filter: Filter, describe: (stock: Stock, sum: (...types: string[]) => number) => object) {
    // The movements are read once for the account and period and then divided among the stock
    // rows, instead of being searched again for each row.
    const movements = movementsOf(filter);
    const stocks = org.store.find('Vmi_Product__c', (each) => each.PC_Customer_Account__c === filter.accountFilter.Id);
    const products = page(stocks, filter).map((stock) => {
      const product = org.store.get('Product', stock.Product_ID__c)!;
      // Within this callback `own` is the list of this product's movements and hides the imported
      // check of that name.
      const own = movements.filter(
        (each) => each.Manufacturer_Code__c === product.makerCode && each.Catalog_Number__c === product.catalogNumber,
      );
      // Adds up the quantities of the given types; a movement without a quantity counts as 0.
      // Scans out of 3, null and 4 make 7.
      const sum = (...types: string[]) =>
        own.filter((each) => types.includes(each.Type__c)).reduce((total, each) => total + (each.Quantity__c ?? 0), 0);
      return {
        mfrCode: product.makerCode,
        catalogNumber: product.catalogNumber,
        cusPartNum: stock.Customer_Part_Number__c,
        description: stock.Is_Bare__c ? null : product.name,
        ...describe(stock, sum),
      };
    });
    return { products };
  }

  // The value of the whole available quantity at the product's price. Where `lineTotal` gives no
  // total, the value is 0.
  const valueOf = (stock: Stock) => {
    const product = org.store.get('Product', stock.Product_ID__c)!;
    return cents(
      lineTotal({
        Cost_Per_Unit__c: product.price,
        Cost_Unit_of_Measure__c: unitName(product.priceUnit),
        Quantity_Ordered__c: stock.Available_Quantity__c,
      }) ?? 0,
    );
  };

  apex.post('/Mobile/VmiProductUsageReports', members, ({ body }) =>
    stockReport(body, (stock, sum) => ({
      vendorNum: null,
      itemNum: stock.Item_Number__c,
      minimumQty: stock.Minimum_Quantity__c,
      maximumQty: stock.Maximum_Quantity__c,
      productUsage: sum('ScanOut'),
    })),
  );

  apex.post('/Mobile/VmiInventoryReports', members, ({ body }) =>
    stockReport(body, (stock, sum) => {
      // One scan out within the period is enough to make the entire stock count as moving. Stock
      // worth 120 of which 2 pieces were taken reports 120 as moving and 0 as not moving.
      const isMoving = sum('ScanOut') > 0;
      return {
        movingValue: isMoving ? valueOf(stock) : 0,
        nonMovingValue: isMoving ? 0 : valueOf(stock),
        minValue: stock.Minimum_Quantity__c,
        maxValue: stock.Maximum_Quantity__c,
        totalQtyPurchased: sum('Replenishment'),
        status: 'Active',
      };
    }),
  );

  apex.post('/Mobile/VmiTransactionHistoryReports', members, ({ body, user }) => {
    const [{ showPrices }] = org.store.find('Portal_Permissions__c', (each) => each.User__c === user.Id);
    // Paging comes before the product lookup, so just the rows of this page are looked up. Without
    // `showPrices` the product stays undefined, which makes price, unit and extended price null
    // together.
    const transactions = page(movementsOf(body), body).map((movement) => {
      const product = showPrices ? productOf(movement) : undefined;
      // Null is kept apart from 0 below: a quantity of 0 still goes to `lineTotal`, while null
      // gives no extended price.
      const { Quantity__c: quantity } = movement;
      return {
        ...commonFields(movement),
        webOrderNo: movement.Web_Order__c,
        quoteNo: movement.Quote__c,
        notes: movement.Notes__c,
        createdBy: movement.Created_By__c,
        price: product?.price ?? null,
        priceUom: product?.priceUnit ?? null,
        extendedPrice:
          product && quantity !== null
            ? lineTotal({
                Cost_Per_Unit__c: product.price,
                Cost_Unit_of_Measure__c: unitName(product.priceUnit),
                Quantity_Ordered__c: quantity,
              })
            : null,
        status: movement.Web_Order__c && 'Complete',
      };
    });
    return { transactions };
  });

  const scanMembers = {
    ...members,
    websiteId: record('Website__c'),
    poNumber: optional(text),
    jobName: optional(text),
  };
  apex.post('/Mobile/VmiScanInOut', scanMembers, ({ body }) => {
    // A blank filter matches all rows, even those without a value. Otherwise the whole text must
    // agree apart from case, so 'po-1' finds 'PO-1' but not 'PO-12'.
    const isSame = (value: string | null, typed: string | undefined) =>
      !typed?.trim() || value?.toLowerCase() === typed.trim().toLowerCase();
    // Filtering happens before paging, so that the excluded types leave no gaps in a page.
    const scans = movementsOf(body).filter(
      (each) =>
        !['Replenishment', 'CycleCount', 'QuoteRequest'].includes(each.Type__c) &&
        isSame(each.PO_Number__c, body.poNumber) &&
        isSame(each.Job_Name__c, body.jobName),
    );
    return { transactions: page(scans, body).map(commonFields) };
  });
}

/**
 * Used by the handlers above; they run on requests, when this constant has long been set.
 */
const commonFields = (movement: Movement) => ({
  mfrCode: movement.Manufacturer_Code__c,
  catalogNumber: movement.Catalog_Number__c,
  transactionType: movement.Type__c,
  jobName: movement.Job_Name__c,
  poNo: movement.PO_Number__c,
  quantity: movement.Quantity__c,
  lineNotes: movement.Line_Notes__c,
  customFields: movement.Custom_Fields__c,
  createdOn: movement.Moved_On__c,
});
