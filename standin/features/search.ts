/*
 * Serves product search under `/search/` and a spec sheet page for each product. Every search
 * route goes through `post`, which checks the body against a table of members and hands the result
 * to the route's own function. The routes read from one catalog per store and shape each product
 * with `entry`, where the requested prices and stock figures are added. The web address that the
 * request came to is passed along, so that images and spec sheets get full links.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { written } from '../apex';
import {
  Catalog,
  attributeField,
  popularity,
  spread,
  stockIndicator,
  type Category,
  type Product,
} from '../catalog-search';
import { flag, list, number, oneOf, optional, record, shape, text } from '../checks';
import { Refusal } from '../errors';
import { escapeHtml } from '../html';
import { originOf } from '../org';
import type { Caller, Check, Org, Shape } from '../org';
import type { Store } from '../store';

/**
 * The keys are free, and each value must be a list of texts. Null needs its own test because
 * `typeof null` is also 'object'. The key is handed on as the name of the value being checked.
 */
const facetValues: Check<Record<string, string[]>> = (value, name, caller) => {
  if (typeof value !== 'object' || value === null) throw new Refusal(400, 'INVALID_INPUT', `${name} must be an object`);
  return Object.fromEntries(Object.entries(value).map(([field, values]) => [field, list(text)(values, field, caller)]));
};
const common = {
  Application: oneOf('ZU Dududu'),
  AccountNumber: optional(text),
  LocationNumber: text,
};
/**
 * Kept apart from `request` because `frequentlypurchased` accepts these two but not the
 * categories, facets and sorting.
 */
const wishes = { IncludePricing: optional(flag), IncludeAvailability: optional(flag) };
const request = {
  ...common,
  ...wishes,
  IncludeCategories: flag,
  IncludeFacets: flag,
  Facets: optional(facetValues),
  Categories: optional(list(text)),
  Paging: optional(shape({ PageNumber: number, PageSize: number })),
  Sorting: optional(
    list(shape({ fieldName: text, direction: oneOf<'Ascending' | 'Descending'>('Ascending', 'Descending') })),
  ),
  IsGuestAccount: flag,
  ApplySettingsFor: record('Website__c'),
};

/** The product search service. It stands apart from the organisation and knows no login. */
export default function (app: FastifyInstance, org: Org): void {
  // A catalog is built on the first request that needs it and reused for as long as `org.store`
  // stays the same object. Another store gets a catalog of its own, and the weak key lets the old
  // pair be collected.
  const catalogs = new WeakMap<Store, Catalog>();
  const catalog = () => {
    if (!catalogs.has(org.store)) catalogs.set(org.store, new Catalog(org.store));
    return catalogs.get(org.store)!;
  };
  function post<S extends Shape>(
    path: string,
    members: S,
    answer: (body: ReturnType<ReturnType<typeof shape<S>>>, origin: string) => unknown,
  ) {
    // Built once when the route is registered, then used for every request to it.
    const read = shape(members);
    app.post(`/search/${path}`, async (received: FastifyRequest, reply) => {
      // The cast hides that the caller has no user or contact here. A member added to these routes
      // must therefore use a check that needs nothing but `org`.
      const found = answer(read(received.body, 'The body', { org } as Caller), originOf(received));
      return reply.type('application/json').send(written(found));
    });
  }
  // Keeps the order of the products given, so sorting and cutting to a page must be done before.
  const reply = (products: Product[], wished: Wishes, origin: string) => ({
    Products: products.map((product) => entry(product, wished, origin)),
    Metadata: { Fields: displayFields(catalog()) },
  });

  post('searchv2/', { ...request, Keywords: optional(text) }, (body, origin) => {
    const { Keywords: keywords, Categories: categories = [], Facets: facets } = body;
    const found = catalog().search({ keywords, categories, facets });
    // Pages count from 1: page 2 of size 25 is `slice(25, 50)`. Without paging the first 25
    // products are sent.
    const { PageNumber: page, PageSize: size } = body.Paging ?? { PageNumber: 1, PageSize: 25 };
    // Sorts before the page is cut, as otherwise only the products within a page would be in
    // order. Just the first sorting wish counts. `TotalCount` below is the number of all products
    // found, not of those on the page.
    const sorted = sort(found.products, body.Sorting?.[0]);
    const { Products, Metadata } = reply(sorted.slice((page - 1) * size, page * size), body, origin);
    return {
      Products,
      TotalCount: sorted.length,
      Metadata: {
        ...Metadata,
        Categories: body.IncludeCategories ? withAddresses(found.categories, origin) : undefined,
      },
      Breadcrumb: categories,
      Facets: body.IncludeFacets ? found.facets : undefined,
    };
  });

  post('searchv2/details', { ...request, Products: list(text) }, (body, origin) => {
    // Products come back in the order of the ids asked for. An unknown id is dropped, so the reply
    // can be shorter than the request.
    const products = body.Products.map((id) => org.store.get('Product', id)).filter((product) => !!product);
    return reply(products, body, origin);
  });

  post('searchv2/advanced', { ...request, Query: text }, (body, origin) =>
    reply(matching(catalog().products, body.Query), body, origin),
  );

  // `record` replaces the id with the product itself, which is why `UniqueProductID` can go
  // straight to `similarTo`. Without paging the end of the slice is undefined, and the whole list
  // is kept.
  const similar = { ...request, UniqueProductID: record('Product'), ComparatorID: text };
  post('searchv2/similar', similar, ({ UniqueProductID: product, ...body }, origin) =>
    reply(catalog().similarTo(product).slice(0, body.Paging?.PageSize), body, origin),
  );

  post(
    'suggestions',
    { ...common, Keywords: text, Paging: shape({ PageNumber: number, PageSize: number }) },
    ({ Keywords: keywords, Paging: { PageSize: size } }, origin) =>
      reply(catalog().search({ keywords }).products.slice(0, size), {}, origin),
  );

  post('categories', request, (_body, origin) => ({ Hierarchy: withAddresses(catalog().hierarchy(), origin) }));

  // The account number may be missing here; `oftenBought` then looks for an empty one.
  const frequent = { ...common, ...wishes, Paging: request.Paging, ApplySettingsFor: request.ApplySettingsFor };
  post('frequentlypurchased', frequent, (body, origin) =>
    reply(oftenBought(org.store, catalog(), body.AccountNumber).slice(0, body.Paging?.PageSize), body, origin),
  );

  const direct = { query: text, application: common.Application, locationNumber: text, includePricing: flag };
  const paging = shape({ pageNumber: number, pageSize: number });
  post('publicsearch/advancedSearch', { ...direct, includeAvailability: flag, paging }, (body, origin) => {
    const { pageNumber: page, pageSize: size } = body.paging;
    const products = matching(catalog().products, body.query).slice((page - 1) * size, page * size);
    // This route spells its members with small first letters, so they are renamed to what `entry`
    // reads.
    const wished = { IncludePricing: body.includePricing, IncludeAvailability: body.includeAvailability };
    // Flattens an entry into one level. The price already contains the quantities, so the
    // availability is needed only when no price was asked for.
    const docs = products.map((product) => {
      const { Product, Price, Availability } = entry(product, wished, origin);
      return { ...Product, ...(Price ?? Object.values(Availability)[0]), IsCustom: false };
    });
    return { response: { docs } };
  });

  // Registered without `post`, since it takes no body and answers with HTML. `entry` writes this
  // path into `SpecSheet_doc`, so the two must change together.
  app.get<{ Params: { id: string } }>('/documents/products/:id/spec-sheet', async ({ params }, answer) => {
    const product = org.store.get('Product', params.id);
    if (!product) throw new Refusal(404, 'NOT_FOUND', 'There is no such product');
    return answer.type('text/html; charset=utf-8').send(specSheet(product));
  });
}

/**
 * A wish left out counts as no.
 */
interface Wishes {
  IncludePricing?: boolean;
  IncludeAvailability?: boolean;
}

function entry(product: Product, wished: Wishes, origin: string) {
  // The available quantity is nine tenths of the stock, rounded down to full multiples: 50 on hand
  // in multiples of 12 give 45 / 12 = 3.75, so 3 * 12 = 36. A multiple of 0 would give NaN.
  // Without the wish, the spread adds nothing and only the order quantities remain.
  const quantities = {
    CartonQuantity: product.multiple,
    SalesMinOrderQuantity: product.minimum,
    SoldInMultiples: product.multiple,
    ...(wished.IncludeAvailability && {
      QuantityOnHand: product.onHand,
      // Some of it is promised to others.
      AvailableQuantity: Math.floor((product.onHand * 0.9) / product.multiple) * product.multiple,
      AverageLeadTime: product.leadTime,
    }),
  };
  // Worked out for each product but sent only if wished. It takes in the quantities as well, so
  // stock figures appear in both places when both are wished.
  const price = {
    PriceUom: product.isHalfEntered ? null : product.priceUnit,
    Price: product.price,
    BasePrice: product.price,
    ListPrice: product.listPrice,
    PriceSource: isContractPrice(product) ? 'Contract' : 'No Price Matrix or no matching instruction; Using Col3 Price',
    ...quantities,
  };
  // These are spread last into `Product`, so an attribute whose field name equals a fixed member
  // replaces that member.
  const attributes = Object.entries(product.attributes).map(([label, value]) => [attributeField(label), value]);
  return {
    Product: {
      UniqueProductID_Key: product.Id,
      ProductName: product.name,
      MfrShortDescription: product.shortDescription,
      MfrLongDescription: product.description,
      MfrName: product.maker,
      MfrCatalog: product.isHalfEntered ? null : product.catalogNumber,
      ZUVMfrCatalog: product.catalogNumber,
      ZUVMfrCode: product.makerCode,
      LocalCatalog_Key: product.localCatalogNumber,
      LocalMfrCode_Key: product.makerCode,
      StockIndicator_Key: stockIndicator(product),
      ThumbnailURL: product.image && origin + product.image,
      LargeImageURL: product.image && origin + product.image,
      ComparatorID_Key: product.family,
      ProductFamilyDescription: product.category.join(' / '),
      UNSPSC: product.unspsc,
      UPC: product.upc,
      SpecSheet_doc: `${origin}/documents/products/${product.Id}/spec-sheet`,
      ...Object.fromEntries(attributes),
    },
    Price: wished.IncludePricing ? price : undefined,
    Availability: { '0417': quantities },
  };
}

/** A few items that the branch does not stock were never quoted to anyone. */
const isContractPrice = (product: Product) => product.stocked || spread(product.Id) % 12 > 0;

/**
 * The order of the catalog's fields sets the priority, counted from 1.
 */
function displayFields(catalog: Catalog) {
  return catalog.fields.map(({ name, label }, at) => ({ Name: name, DisplayName: label, Priority: at + 1 }));
}

/**
 * Makes copies all the way down. The hierarchy belongs to a catalog that outlives the request, and
 * changing it in place would put the origin in front again on each call.
 */
function withAddresses(categories: Category[], origin: string): Category[] {
  return categories.map((category) => ({
    ...category,
    ThumbnailURL: category.ThumbnailURL && origin + category.ThumbnailURL,
    Children: withAddresses(category.Children, origin),
  }));
}

function sort(products: Product[], by?: { fieldName: string; direction: 'Ascending' | 'Descending' }): Product[] {
  if (!by) return products;
  // Each function gives the ascending order. Catalog numbers compare digits as numbers, so A9
  // comes before A10.
  const orders: Record<string, (a: Product, b: Product) => number> = {
    ProductPopularityCount: (a, b) => popularity(a) - popularity(b),
    ZUVMfrCatalog: (a, b) => a.catalogNumber.localeCompare(b.catalogNumber, 'en', { numeric: true }),
  };
  const order = orders[by.fieldName];
  if (!order) throw new Refusal(400, 'INVALID_INPUT', `Products cannot be sorted by ${by.fieldName}`);
  // Sorts a copy, because `sort` would reorder the caller's list. Descending swaps the arguments
  // instead of reversing the result, so products of equal rank keep their order either way.
  return [...products].sort(by.direction === 'Ascending' ? order : (a, b) => order(b, a));
}

/**
 * One comparison, such as `MfrName.keyword:"ACME"`. A quote or backslash inside the value must be
 * escaped with a backslash.
 */
const clause = String.raw`\w+\.keyword:"(?:\\.|[^"\\])*"`;
const anyOf = String.raw`\(${clause}(?: OR ${clause})*\)`;
/**
 * The only capturing brackets are the two around the sides; `matching` takes every captured part
 * as a side, so the smaller patterns must not capture.
 */
const group = String.raw`\((${anyOf}) AND (${anyOf})\)`;

/** Answers a query made of groups `((A OR B) AND (C OR D))` joined by OR; any other text is refused. */
function matching(products: Product[], query: string): Product[] {
  // After a group there must be the end of the text or an OR with another bracket behind it, so a
  // trailing OR is refused. An empty query passes, yields no groups and finds nothing.
  if (!new RegExp(String.raw`^(?:${group}(?: OR (?=\()|$))*$`).test(query))
    throw new Refusal(400, 'INVALID_QUERY', 'The query cannot be parsed');
  // Skips the whole match and keeps the two sides, each as a list of fields and values. Escapes
  // are undone here: `12\"` becomes `12"`.
  const groups = [...query.matchAll(new RegExp(group, 'g'))].map(([, ...sides]) =>
    sides.map((side) =>
      [...side.matchAll(/(\w+)\.keyword:"((?:\\.|[^"\\])*)"/g)].map(([, field, value]) => ({
        field,
        value: value.replace(/\\(.)/g, '$1'),
      })),
    ),
  );
  const values = (product: Product): Record<string, string> => ({
    MfrCatalog: product.catalogNumber,
    ZUVMfrCatalog: product.catalogNumber,
    LocalCatalog_Key: product.localCatalogNumber,
    MfrName: product.maker,
    ZUVMfrCode: product.makerCode,
    LocalMfrCode_Key: product.makerCode,
  });
  // A product fits if, in at least one group, both sides have a clause that equals its value. Only
  // the product's value is put in capitals, so the query must send its values in capitals. A field
  // not listed above matches nothing.
  return products.filter((product) => {
    const own = values(product);
    return groups.some((sides) =>
      sides.every((side) => side.some(({ field, value }) => own[field]?.toUpperCase() === value)),
    );
  });
}

/** What the account has ordered here, and before that what contractors of its kind use up. */
function oftenBought(store: Store, catalog: Catalog, accountNumber = ''): Product[] {
  const [account] = store.find('PC_Customer_Account__c', (each) => each.PC_Account_Number__c === accountNumber);
  if (!account) return [];
  const carts = store.find('Cart__c', (cart) => cart.Account__c === account.Id && cart.Status__c === 'Ordered');
  const ids = new Set(carts.map((cart) => cart.Id));
  // Counts order lines, not pieces: a product on three lines counts 3, whatever the quantities.
  const times = new Map<string | null, number>();
  for (const line of store.find('Cart_Line__c', (each) => ids.has(each.Cart__c)))
    times.set(line.Product_ID__c, (times.get(line.Product_ID__c) ?? 0) + 1);
  const ordered = (product: Product) => times.get(product.Id) ?? 0;
  // `filter` makes a new array, so the sort leaves the catalog's own list alone. Products never
  // ordered count 0 and follow the ordered ones, the most popular first.
  return catalog.products
    .filter((product) => ordered(product) || (product.stocked && spread(accountNumber + product.Id) % 40 === 0))
    .sort((a, b) => ordered(b) - ordered(a) || popularity(b) - popularity(a));
}

/**
 * Labels and values are escaped as they go into the rows. HTML allows the closing tags of rows and
 * cells to be left out.
 */
function specSheet(product: Product): string {
  const rows = Object.entries({
    'Catalog number': product.catalogNumber,
    UPC: product.upc ?? '',
    ...product.attributes,
  })
    .map(([label, value]) => `<tr><th>${escapeHtml(label)}<td>${escapeHtml(value)}`)
    .join('');
  return `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${escapeHtml(product.name)}</title>
<style>body{font:16px/1.5 sans-serif;max-width:40em;margin:2em auto;padding:0 1em}th{text-align:left;padding-right:2em}</style>
<p>${escapeHtml(product.maker)}<h1>${escapeHtml(product.name)}</h1>${product.image ? `<img src="${product.image}" alt="" width="200" height="200">` : ''}
<p>${escapeHtml(product.description ?? '')}<table>${rows}</table></html>`;
}
