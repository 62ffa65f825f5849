/*
 * Checks how raw search entries become products: the name, whose numbers are used, the price, the
 * quantities, attributes and documents. Most cases build one product through the helper read,
 * while the attribute case goes through productsOf, because the display names come from the
 * answer's metadata. The last test covers shipping options.
 */
import { ProductSearchResult, productsOf } from './product-search-result';
import type { SearchEntry, SearchProduct } from './search-records';
import { ShippingMatrixEntryWrapper } from './shipping-matrix-entry-wrapper';

/**
 * Has to equal the text in isColumn3Price letter for letter, or no price here would be hidden.
 */
const COLUMN_3 = 'No Price Matrix or no matching instruction; Using Col3 Price';

const read = (product: SearchProduct, rest: Omit<SearchEntry, 'Product'> = {}, showColumn3Prices?: boolean) =>
  new ProductSearchResult({ Product: product, ...rest }, showColumn3Prices);

describe('a product of the search service', () => {
  // The last two rows stay without a name: neither a custom product nor one with the key "0" gets
  // a substitute. The key "7" is put in wherever a row gives none.
  it.each([
    [{ ProductName: 'Reel', MfrShortDescription: 'RL' }, 'Reel'],
    [{ ProductName: '', MfrShortDescription: 'RL' }, 'RL'],
    [{}, 'View Product Details'],
    [{ MfrShortDescription: 'RL', isCustom: true }, undefined],
    [{ MfrShortDescription: 'RL', UniqueProductID_Key: '0' }, undefined],
  ])('%j is named %s', (product, name) =>
    expect(read({ UniqueProductID_Key: '7', ...product }).productName).toBe(name),
  );

  const numbers = { ZUVMfrCatalog: 'maker-no', ZUVMfrCode: 'MKR' };
  const own = { LocalCatalog_Key: 'own-no', LocalMfrCode_Key: 'OWN' };
  // The second row is stocked but has an empty local number and no local code, so both come from
  // the maker. "(NULL)" counts as no indicator.
  it.each([
    ['S', own, [true, 'S', 'own-no', 'OWN']],
    ['S', { LocalCatalog_Key: '' }, [true, 'S', 'maker-no', 'MKR']],
    ['N', own, [false, 'N', 'maker-no', 'MKR']],
    ['(NULL)', own, [false, undefined, 'maker-no', 'MKR']],
  ])('with stock indicator %s and %j goes by %j', (indicator, local, expected) => {
    const product = read({ StockIndicator_Key: indicator, ...numbers, ...local });
    expect([product.stock, product.stockIndicator, product.catalogNumber, product.manufacturerCode]).toEqual(expected);
  });

  it.each([
    [false, COLUMN_3, 0],
    [undefined, COLUMN_3, 5],
    [true, COLUMN_3, 5],
    [false, 'Contract', 5],
  ])('with column-3 prices %s and the source "%s" costs %d', (shown, PriceSource, expected) => {
    // Hiding turns the price alone into 0; the list price stays 9.
    const product = read({}, { Price: { Price: 5, ListPrice: 9, PriceUom: 'C', PriceSource } }, shown);
    expect([product.price, product.listPrice, product.convertedUom]).toEqual([expected, 9, 'per hundred']);
  });

  it('takes its quantities from the price, or else from the first location', () => {
    // Keys that look like whole numbers are listed in ascending order, so "3" comes before "20"
    // and the first location has 8.
    const Availability = { '20': { QuantityOnHand: 4 }, '3': { QuantityOnHand: 8 } };
    expect(read({}, { Availability }).onHand).toBe(8);
    // A price without quantities still wins over the locations.
    expect(read({}, { Availability, Price: { Price: 1 } }).onHand).toBeUndefined();
  });

  it('lists attributes under their titles, and documents', () => {
    const Product = {
      Attributes: [{ Color: 'Red' }],
      Voltage_Rating_att: '600V[R]',
      Size_att: 12,
      Finish_att: null,
      MSDSURL_doc: 'https://a/msds',
      Other_doc: 'https://a/other',
    };
    // Size_att has a display name here; Voltage_Rating_att has to make its label from its own
    // name.
    const Metadata = { Fields: [{ Name: 'Size_att', DisplayName: 'Wire Size', Priority: 1 }] };
    const [product] = productsOf({ Products: [{ Product }, { Product: {} }], Metadata }, { permissions: {} });
    expect(product.productAttributes.map(({ label, value }) => `${label}=${value}`)).toEqual([
      'Color=Red',
      'Voltage Rating=600V&reg;',
      'Wire Size=12',
    ]);
    expect(product.productDocuments).toEqual([
      { linkText: 'MSDS', url: 'https://a/msds' },
      { linkText: 'Other_doc', url: 'https://a/other' },
    ]);
  });
});

// The comparison ignores case but does not trim, so the trailing space in the second row makes it
// fail.
it.each([
  ['WILL CALL', true],
  ['Will Call ', false],
  [undefined, false],
])('the shipping option "%s" is picked up: %s', (Label__c, willCall) => {
  // The text "0" parses to 0, which parseFloat gives back as undefined.
  const option = new ShippingMatrixEntryWrapper({ entry: { Label__c, Shipping_Charges_Flat_Rate__c: '0' } });
  expect([option.isWillCall(), option.shippingChargesFlatRate]).toEqual([willCall, undefined]);
});
