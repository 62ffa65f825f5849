import type { FastifyInstance } from 'fastify';
import { oneOf, record } from '../checks';
import type { Org } from '../org';
import type { Row } from '../store';

interface Cut {
  name: string;
  groups: string[];
  attributes: string[];
  /** Catalog numbers of what fits any choice. */
  always: string[];
  more?: object;
}

/** A builder category is cut from the catalog: its groups by the catalog's categories, its choices by attributes. */
const categories: Cut[] = [
  {
    name: 'Building Wire',
    groups: ['THHN Wire'],
    attributes: ['Wire Size', 'Conductor', 'Color'],
    always: ['GWN-RED100', 'GWN-YEL100'],
  },
  { name: 'EMT & Fittings', groups: ['EMT Conduit', 'EMT Fittings'], attributes: ['Trade Size'], always: ['ASD-8-12'] },
  { name: 'Steel Boxes', groups: ['Square Boxes', 'Device Covers'], attributes: ['Size'], always: [] },
  {
    name: 'Wiring Devices',
    groups: ['Duplex Receptacles', 'Toggle Switches'],
    attributes: ['Amperage', 'Grade', 'Color'],
    always: [],
  },
  {
    name: 'Circuit Breakers',
    groups: ['Plug-On Breakers', 'Bolt-On Breakers'],
    attributes: ['Amperage', 'Poles'],
    always: [],
  },
  {
    name: 'Enclosures',
    groups: ['Junction Boxes'],
    attributes: ['Size', 'Rating'],
    always: [],
    more: { HeaderLevelHideFlag: true },
  },
  { name: 'Site Supplies', groups: [], attributes: [], always: ['GWN-RED100', 'GWN-YEL100', 'ACT8-50B'] },
  {
    name: 'Threaded Rod',
    groups: ['Threaded Rod & Clamps'],
    attributes: ['Size'],
    always: [],
    more: { NoProductsWithMfrCodeAndCatNum: true },
  },
];

/** Made to order in several colours, so that the catalog doesn't have it. */
const labels = {
  Id: 'pbLabels',
  Name: 'Engraved Circuit Label',
  AlwaysDisplay: true,
  AllMatchupsEmpty: false,
  ProductMatchups: [],
  ProductVariants: ['White on Black', 'Black on White', 'White on Red'].map((Name, at) => ({
    Id: `pbLabel${at + 1}`,
    Name: `Engraved Label, ${Name}`,
  })),
  Increment: 5,
  Minimum: 5,
  Maximum: 1000,
};

/** The tablet's product builder: what it offers, and how wire reels are described. */
export default function (_app: FastifyInstance, org: Org): void {
  org.apex.post('/ProductBuilderData', { websiteId: record('Website__c'), version: oneOf(2) }, ({ origin }) => {
    const products = org.store.find('Product').map((each) => ({ ...each, image: each.image && origin + each.image }));
    return {
      Categories: categories.map((category, at) => builderCategory(products, category, `pb${at + 1}`)),
      WireReelCategory: { Name: 'Wire Reels', Image: `${origin}/images/products/wire-red.svg`, ...wireReels },
    };
  });
}

type Product = Row<'Product'>;

function builderCategory(catalog: Product[], { name, groups, attributes, always, more }: Cut, id: string) {
  const offered = catalog.filter((product) => groups.includes(product.category[2]));
  const choices = attributes.map((label, at) => {
    const values = [...new Set(offered.map((product) => product.attributes[label]))];
    return {
      Name: label,
      Required: at === 0,
      Values: values,
      ValueIds: values.map((_, value) => `${id}a${at + 1}v${value + 1}`),
    };
  });
  const valueIds = (product: Product) =>
    choices.map((choice) => choice.ValueIds[choice.Values.indexOf(product.attributes[choice.Name])]).join();

  const grouped = groups.map((group, at) => {
    const members = offered.filter((product) => product.category[2] === group);
    const alike = new Map<string, Product[]>();
    for (const product of members) {
      const title = nameWithout(product, attributes);
      alike.set(title, [...(alike.get(title) ?? []), product]);
    }
    return {
      Id: `${id}g${at + 1}`,
      Name: group,
      Products: [...alike].map(([title, matches], product) =>
        builderProduct(`${id}g${at + 1}p${product + 1}`, title, matches, valueIds),
      ),
    };
  });
  const extras = catalog.filter((product) => always.includes(product.catalogNumber));
  if (extras.length) {
    grouped.push({
      Id: `${id}g0`,
      Name: 'Often Needed',
      Products: [
        ...extras.map((product, at) => ({
          ...builderProduct(`${id}g0p${at + 1}`, product.name, [product], () => ''),
          AlwaysDisplay: true,
        })),
        ...(attributes.length ? [] : [{ ...labels, Image: extras[0].image }]),
      ],
    });
  }
  return {
    Id: id,
    Name: name,
    Image: (offered[0] ?? extras[0]).image,
    Attributes: choices,
    ProductGroups: grouped,
    RelatedCategories: categories.map((category) => category.name),
    HeaderLevelHideFlag: false,
    NoProductsWithMfrCodeAndCatNum: false,
    ...more,
  };
}

function builderProduct(id: string, title: string, matches: Product[], valueIds: (product: Product) => string) {
  const [first] = matches;
  // One item stands for each combination of choices, though several makers offer it.
  const offers = new Map<string, Product>();
  for (const product of matches) {
    if (!offers.has(valueIds(product))) offers.set(valueIds(product), product);
  }
  return {
    Id: id,
    Name: title,
    Image: first.image,
    AlwaysDisplay: false,
    AllMatchupsEmpty: false,
    ProductMatchups: [...offers].map(([related, product]) => ({
      MfrCode: product.makerCode,
      CatalogNumber: product.catalogNumber,
      RelatedAttributeValueIds: related,
      ShowProduct: true,
    })),
    ProductVariants: [] as { Id: string; Name: string }[],
    Increment: Math.min(...matches.map((product) => product.multiple)),
    Minimum: Math.min(...matches.map((product) => product.minimum)),
    Maximum: 100_000,
  };
}

/** "12 AWG THHN Copper Wire, Red" without its size and colour is "THHN Copper Wire". */
function nameWithout(product: Product, attributes: string[]): string {
  const texts = attributes.map((label) => product.attributes[label]);
  return texts
    .reduce((name, text) => name.replace(`, ${text}`, '').replace(`${text} `, ''), product.name)
    .replace(' Grade', '');
}

const colors = Object.entries({
  Black: '1F1F1F',
  Red: 'D42A2A',
  Blue: '2458C5',
  White: 'FFFFFF',
  Green: '1E8A44',
  Yellow: 'F2C500',
  Orange: 'F07C12',
  Brown: '7A4A21',
  Gray: '8C9196',
}).map(([Name, Color]) => ({ Name, Color }));
const size = {
  Name: 'Wire Size',
  Type: 'Select',
  Required: true,
  Values: ['14', '12', '10', '8', '6', '4', '3', '2', '1', '1/0', '2/0', '3/0', '4/0', '250', '350', '500'],
};
const material = { Name: 'Material', Type: 'Button', Required: true, Values: ['Copper', 'Aluminum'] };
const insulation = { Name: 'Insulation', Type: 'Select', Required: true, Values: ['THHN', 'XHHW-2', 'USE-2'] };
const color = { Name: 'Select Color', Type: 'Color', Required: true, ColorValues: colors };
const length = { Type: 'Text', InputType: 'Number', Required: true, Minimum: 1, MaxLength: 5, UnitOfMeasurement: 'ft' };

const notes = { Name: 'Notes', Type: 'textarea', Required: false };
const phase = { Name: 'Phase/Circuit', Type: 'Text', InputType: 'text', Required: false };
const tail = { ...length, Name: 'Extra Tail', Required: false };

const wireReels = {
  ParallelReel: {
    IsParallelReel: true,
    minCells: 1,
    maxCells: 8,
    Groups: [
      { Name: 'Wire', Fields: [size, material, insulation] },
      { Name: 'Length', SubName: 'What the pull takes', Fields: [{ Name: 'Length', ...length }, tail] },
      {
        Name: 'Color',
        Fields: [
          {
            ...color,
            Name: 'Color',
            Voltage: '120/208V',
            ColorValues: colors.filter(({ Name }) => /Black|Red|Blue|White|Green/.test(Name)),
          },
          {
            ...color,
            Name: 'Color',
            Voltage: '277/480V',
            ColorValues: colors.filter(({ Name }) => /Brown|Orange|Yellow|Gray|Green/.test(Name)),
          },
        ],
      },
      { Name: 'More', Fields: [notes] },
    ],
  },
  SingleReel: {
    minRuns: 1,
    maxRuns: 10,
    minWiresPerRun: 1,
    maxWiresPerRun: 12,
    RunFields: [
      { Name: 'Run Length', ...length },
      { Name: 'Run Name', Type: 'Text', InputType: 'text', Required: false, MaxLength: 40 },
      phase,
      tail,
      { Name: 'Pulling Head', Type: 'Checkbox', Required: false },
      notes,
    ],
    WireFields: [size, material, insulation, color],
    GroundWireFields: [size, material, insulation, color],
  },
};
