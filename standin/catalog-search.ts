import type { Row, Store } from './store';

export type Product = Row<'Product'>;
type Values = (product: Product) => string | undefined;

export interface Search {
  keywords?: string;
  /** Names from the top level down. */
  categories?: string[];
  /** Field to the values of which a product must have one. */
  facets?: Record<string, string[]>;
}
export interface Found {
  products: Product[];
  facets: Record<string, Record<string, number>>;
  /** The next level below the searched category. */
  categories: Category[];
}
export interface Category {
  Category: string;
  Code: string;
  Total: number;
  ThumbnailURL: string | null;
  Children: Category[];
}

/** How many of a result's attributes become facets. */
const MAX_ATTRIBUTE_FACETS = 7;

export const attributeField = (label: string) => `${label.replace(/\W+/g, '_')}_att`;

/** What the search service knows of the catalog: made once for each store, since the catalog does not change. */
export class Catalog {
  readonly products: Product[];
  /** Every field that can be a facet, with its label; the most common attributes stand first. */
  readonly fields: { name: string; label: string; value: Values }[];
  private readonly texts: Map<Product, Text>;

  constructor(private readonly store: Store) {
    this.products = store.find('Product');
    this.texts = new Map(this.products.map((product) => [product, textOf(product)]));
    const uses = countBy(this.products.flatMap((product) => Object.keys(product.attributes)));
    const labels = Object.keys(uses).sort((a, b) => uses[b] - uses[a]);
    this.fields = [
      { name: 'StockIndicator_Key', label: 'Stock Status', value: stockIndicator },
      { name: 'MfrName', label: 'Manufacturer/Brand', value: (product) => product.maker },
      ...labels.map((label) => ({
        name: attributeField(label),
        label,
        value: (product: Product) => product.attributes[label],
      })),
    ];
  }

  /** The best match first; without keywords the most popular. */
  search({ keywords = '', categories = [], facets = {} }: Search): Found {
    const terms = wordsOf(keywords);
    const named = this.store.find('Product_Keyword__c');
    const textFor = (product: Product): Text => {
      const { words, numbers } = this.texts.get(product)!;
      const own = named
        .filter(({ Catalog_Number__c: number }) => numbers.includes(compact(number)))
        .flatMap((keyword) => wordsOf(keyword.Keyword__c));
      return { words: [...words, ...own.map((word): Text['words'][number] => [word, 20])], numbers };
    };
    const scored = this.products
      .filter((product) => categories.every((name, level) => product.category[level] === name))
      .map((product) => ({ product, score: scoreOf(textFor(product), terms) }))
      .filter(({ score }) => score > 0)
      .sort((a, b) => b.score - a.score || popularity(b.product) - popularity(a.product));
    const matches = scored.map(({ product }) => product);

    const chosen = Object.entries(facets).filter(([, values]) => values.length);
    // A facet counts what choosing another of its values would find, so it leaves its own choice out.
    const passing = (exceptField?: string) => {
      const tests = chosen
        .filter(([name]) => name !== exceptField)
        .map(([name, values]) => ({ values, value: this.fields.find((field) => field.name === name)?.value }));
      return matches.filter((product) => tests.every(({ value, values }) => values.includes(value?.(product) ?? '')));
    };
    const products = passing();
    const counted = this.fields
      .map(({ name, value }) => {
        const found = (facets[name]?.length ? passing(name) : products).map(value).filter((each) => each !== undefined);
        return { name, found: found.length, values: countBy(found) };
      })
      .filter(({ name, values }) => facets[name]?.length || Object.keys(values).length > 1);
    const attributes = counted
      .filter(({ name }) => name.endsWith('_att'))
      .sort((a, b) => Number(!!facets[b.name]) - Number(!!facets[a.name]) || b.found - a.found)
      .slice(0, MAX_ATTRIBUTE_FACETS);
    return {
      products,
      facets: Object.fromEntries(
        counted
          .filter((facet) => !facet.name.endsWith('_att') || attributes.includes(facet))
          .map(({ name, values }) => [name, values]),
      ),
      categories: categoriesOf(products, categories.length, 1),
    };
  }

  hierarchy(): Category[] {
    return categoriesOf(this.products, 0, 3);
  }

  /** Alternatives to a product, those with the most in common first. */
  similarTo(product: Product): Product[] {
    const common = (other: Product) =>
      Object.entries(product.attributes).filter(([label, value]) => other.attributes[label] === value).length;
    return this.products
      .filter((other) => other.family === product.family && other !== product)
      .sort((a, b) => common(b) - common(a));
  }
}

export const stockIndicator = (product: Product) => (product.stocked ? 'S' : 'X');

/** Made up, but the same after every start, and higher for what the branch stocks. */
export function popularity(product: Product): number {
  return (spread(product.Id) % 1000) + (product.stocked ? 600 : 0);
}

/** A hash of the text. */
export function spread(text: string): number {
  let mixed = 2_166_136_261;
  for (const character of text) mixed = Math.imul(mixed ^ character.charCodeAt(0), 16_777_619) >>> 0;
  return mixed;
}

function categoriesOf(products: Product[], level: number, depth: number): Category[] {
  const groups = new Map<string, Product[]>();
  for (const product of products) {
    const name = product.category[level];
    if (!name) continue;
    if (!groups.has(name)) groups.set(name, []);
    groups.get(name)!.push(product);
  }
  return [...groups].map(([name, members]) => ({
    Category: name,
    Code: String(spread(members[0].category.slice(0, level + 1).join('/')) % 100_000),
    Total: members.length,
    ThumbnailURL: members[0].image,
    Children: depth > 1 ? categoriesOf(members, level + 1, depth - 1) : [],
  }));
}

// Matching

interface Text {
  /** Each word with the score for finding it. */
  words: [word: string, worth: number][];
  /** The numbers that a product goes by, without their punctuation. */
  numbers: string[];
}

function textOf(product: Product): Text {
  const sources: [string, number][] = [
    [product.name, 10],
    [Object.values(product.attributes).join(' '), 6],
    [product.category.join(' '), 5],
    [`${product.maker} ${product.makerCode}`, 4],
    [product.shortDescription ?? '', 3],
  ];
  const words = new Map<string, number>();
  for (const [source, worth] of sources)
    for (const word of wordsOf(source)) if (!words.has(word)) words.set(word, worth);
  return {
    words: [...words],
    numbers: [product.catalogNumber, product.localCatalogNumber, product.upc ?? '', product.Id].map(compact),
  };
}

const compact = (text: string) => text.toLowerCase().replace(/[^a-z0-9]/g, '');

/** Words in lower case; a plural counts as its singular, and sizes stay whole, and 12-2 is 12/2. */
function wordsOf(text: string): string[] {
  return text
    .toLowerCase()
    .split(/[\s,;()"]+/)
    .map((word) => word.replace(/^[^a-z0-9]+|[^a-z0-9]+$/g, '').replace(/^(\d+)-(\d+)$/, '$1/$2'))
    .filter((word) => word && !['a', 'and', 'for', 'in', 'of', 'the', 'with'].includes(word))
    .map((word) => (/[a-z]{3}s$/.test(word) && !word.endsWith('ss') ? word.slice(0, -1) : word));
}

/** 0 when a term is found nowhere. */
function scoreOf({ words, numbers }: Text, terms: string[]): number {
  let sum = 1;
  for (const term of terms) {
    let best = 0;
    const number = compact(term);
    for (const each of numbers) {
      if (each === number) best = 1000;
      else if (number.length > 2 && each.startsWith(number)) best = Math.max(best, 40);
      else if (number.length > 3 && each.includes(number)) best = Math.max(best, 20);
    }
    // "12" is a size of its own, not the beginning of 120.
    const whole = /^[\d/.-]+$/.test(term);
    for (const [word, worth] of words) {
      if (word === term) best = Math.max(best, worth + 2);
      else if (!whole && word.startsWith(term)) best = Math.max(best, worth);
    }
    if (!best) return 0;
    sum += best;
  }
  return sum;
}

function countBy(values: string[]): Record<string, number> {
  const counts: Record<string, number> = {};
  for (const value of values) counts[value] = (counts[value] ?? 0) + 1;
  return counts;
}
