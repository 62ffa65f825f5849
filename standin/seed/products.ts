/*
 * Expands catalog families into Product rows. seedProducts hands one add callback to each
 * department; add multiplies out a family's choices and asks the family's item function for a
 * number, name and price. One running count and the store's random source feed ids, UPCs, prices
 * and stock, so the order of the calls shapes the result. The gaps come last, because they update
 * rows that must already exist.
 */
import { cents } from '../carts';
import type { Org } from '../org';
import type { Product } from '../records';
import { boxesAndDevices } from './catalog/boxes-and-devices';
import { conduit } from './catalog/conduit';
import { colorCodes, makers } from './catalog/family';
import type { AddFamily, Choices, Chosen } from './catalog/family';
import { lighting } from './catalog/lighting';
import { power } from './catalog/power';
import { supplies } from './catalog/supplies';
import { wire } from './catalog/wire';

/**
 * Keys match whole runs of letters, case included. An empty value drops the word, and the spaces
 * left behind shrink to one: "Copper Wire Connector" becomes "CU CONN".
 */
const abbreviations: Record<string, string> = {
  ...colorCodes,
  Stranded: 'STR',
  Solid: 'SOL',
  Copper: 'CU',
  Aluminum: 'AL',
  Conduit: 'COND',
  Connector: 'CONN',
  Coupling: 'CPLG',
  Breaker: 'BRKR',
  Circuit: 'CKT',
  Receptacle: 'RCPT',
  Switch: 'SW',
  Compression: 'COMP',
  Galvanized: 'GALV',
  Stainless: 'SS',
  Weatherproof: 'WP',
  Commercial: 'COM',
  Industrial: 'IND',
  Residential: 'RES',
  Single: '1',
  Pole: 'P',
  Wire: '',
  Cable: 'CBL',
  Wall: 'WL',
  Plate: 'PL',
  with: 'W/',
  and: '&',
};

/** Every catalog has such products, and users order them like all others. */
const gaps: Record<string, Partial<Product>> = {
  OB2030: { upc: null, image: null, shortDescription: null, description: null },
  'CO520-WHT': { isHalfEntered: true },
};

export function seedProducts({ store }: Org): void {
  const { random } = store;
  const makerCodes = Object.keys(makers);
  let count = 0;

  const add: AddFamily = (family, choices, item) => {
    const { maker, category, about, unspsc, image, unit = 'E' } = family;
    for (const chosen of combinations(choices)) {
      const made = item(chosen as Chosen<typeof choices>);
      // A combination the family rejects uses up neither a count nor a random draw.
      if (!made) continue;
      count++;
      const { number, name, minimum = 1, multiple = 1 } = made;
      // Moves the family's price by up to 3 percent either way: 100 lands between 97 and 103.
      const price = cents(made.price * (0.97 + random() * 0.06));
      const attributes = { ...(chosen as Record<string, string>) };
      const stocked = random() < 0.72;
      // Squaring favors small stocks: a draw of 0.5 gives 15 steps out of 60. Zero steps leave a
      // stocked product with nothing on hand.
      const steps = random() < 0.12 ? 0 : Math.ceil(random() ** 2 * 60);
      const specifications = Object.entries(attributes).map(([label, value]) => `${label}: ${value}.`);
      store.insert('Product', {
        Id: String(1_000_000 + count * 7),
        maker: makers[maker],
        makerCode: maker,
        catalogNumber: number,
        localCatalogNumber: number.replace(/[^A-Z0-9]/gi, ''),
        name,
        shortDescription: name
          .replace(/[A-Za-z]+/g, (word) => abbreviations[word] ?? word)
          .replace(/,/g, '')
          .replace(/ +/g, ' ')
          .toUpperCase(),
        description: [about, ...specifications].join(' '),
        category,
        attributes,
        priceUnit: unit,
        listPrice: cents(price * (1.35 + random() * 0.4)),
        price,
        minimum,
        multiple,
        stocked,
        onHand: stocked ? steps * Math.max(minimum, multiple) : 0,
        leadTime: stocked ? 2 : 5 + Math.floor(random() * 16),
        upc: upc(makerCodes.indexOf(maker), count),
        unspsc,
        family: category[2],
        image: `/images/products/${image}${chosen['Color'] ? `-${chosen['Color'].toLowerCase().replace(/\W+/g, '-')}` : ''}.svg`,
      });
    }
  };
  for (const department of [wire, conduit, boxesAndDevices, power, lighting, supplies]) department(add);
  for (const { Id, catalogNumber } of store.find('Product', ({ catalogNumber }) => catalogNumber in gaps))
    store.update('Product', Id, gaps[catalogNumber]);
}

/**
 * Starts from one empty choice and multiplies it by each list in turn, so 2 sizes and 3 colors
 * make 6, the last list varying fastest. An empty list yields no products.
 */
function combinations(choices: Choices): Record<string, string>[] {
  return Object.entries(choices).reduce<Record<string, string>[]>(
    (made, [name, values]) => made.flatMap((before) => values.map((value) => ({ ...before, [name]: value }))),
    [{}],
  );
}

/**
 * Eleven digits and a check digit. Maker 2 and item 5 give 78417400005; the weighted sum is 82, so
 * 8 is appended. The outer remainder turns a 10 into 0.
 */
function upc(maker: number, item: number): string {
  const digits = `78${String(4100 + maker * 37)}${String(item).padStart(5, '0')}`;
  const sum = [...digits].reduce((total, digit, at) => total + Number(digit) * (at % 2 ? 1 : 3), 0);
  return digits + ((10 - (sum % 10)) % 10);
}
