import type { CartLine } from '../../models/general-data';
import { StringUtil } from '../../models/string-util';
import type {
  BuilderAttribute,
  BuilderCategory,
  BuilderGroup,
  BuilderOrderLine,
  BuilderProduct,
  ChosenProduct,
  ProductMatchup,
  ProductVariant,
} from './builder-records';
import { matchupKey } from './catalog-offers';
import type { Choices } from './open-builder';

const { lowercaseContains: contains } = StringUtil;

/** The id of each attribute's chosen value, empty where none is chosen. */
function chosenIds({ Attributes = [] }: BuilderCategory, choices: Choices): string[] {
  return Attributes.map(({ Name, Values, ValueIds }) => ValueIds[Values.indexOf(choices[Name])] ?? '');
}

export function missingChoices({ Attributes = [] }: BuilderCategory, choices: Choices): BuilderAttribute[] {
  return Attributes.filter(({ Name, Required }) => Required && !choices[Name]);
}

/** What has to be chosen comes first. */
export function requiredFirst({ Attributes = [] }: BuilderCategory): BuilderAttribute[] {
  return [...Attributes.filter(({ Required }) => Required), ...Attributes.filter(({ Required }) => !Required)];
}

const idsOf = ({ RelatedAttributeValueIds: ids }: ProductMatchup) => (ids ?? '').split(',');

/** The groups with the products that fit the choices; none before all that is required is chosen. */
export function fittingGroups(category: BuilderCategory, choices: Choices): BuilderGroup[] {
  if (missingChoices(category, choices).length) return [];
  const { HeaderLevelHideFlag: showsUnlisted, Attributes = [], ProductGroups = [] } = category;
  const wanted = chosenIds(category, choices).filter(Boolean);
  const fits = (matchup: ProductMatchup) => {
    if (!showsUnlisted && !matchup.ShowProduct) return false;
    const ids = idsOf(matchup);
    return wanted.every((id) => ids.includes(id));
  };
  return narrowed(ProductGroups, (product) => {
    if (showsUnlisted && product.AllMatchupsEmpty) return false;
    return product.AlwaysDisplay || (Attributes.length > 0 && !!product.ProductMatchups?.some(fits));
  });
}

/** Those that a term finds by the name of a group or product, or by the catalog number for the choices. */
export function searchGroups(
  groups: readonly BuilderGroup[],
  term: string,
  category: BuilderCategory,
  choices: Choices,
): readonly BuilderGroup[] {
  if (!term) return groups;
  const chosen = chosenIds(category, choices).filter(Boolean).join();
  const isFound = (matchup: ProductMatchup) =>
    (matchup.RelatedAttributeValueIds ?? '') === chosen && contains(matchup.CatalogNumber, term);
  return narrowed(
    groups,
    (product, group) =>
      contains(group.Name, term) ||
      contains(product.Name, term) ||
      contains(unrelatedMatchup(product)?.CatalogNumber, term) ||
      !!product.ProductMatchups?.some(isFound),
  );
}

function narrowed(
  groups: readonly BuilderGroup[],
  keep: (product: BuilderProduct, group: BuilderGroup) => boolean,
): BuilderGroup[] {
  return groups
    .map((group) => ({ ...group, Products: group.Products.filter((product) => keep(product, group)) }))
    .filter(({ Products }) => Products.length);
}

/** Whether a term finds the category, by whatever is in it. A blank is found in names: more words may follow. */
export function isCategoryFound(
  { Name, ProductGroups = [] }: Pick<BuilderCategory, 'Name' | 'ProductGroups'>,
  term: string,
): boolean {
  const isNamed = (named: { Name?: string }) => !!named.Name?.toLowerCase().includes(term.toLowerCase());
  return (
    !term ||
    isNamed({ Name }) ||
    ProductGroups.some(
      (group) =>
        isNamed(group) ||
        group.Products.some(
          (product) =>
            isNamed(product) || product.ProductMatchups?.some(({ CatalogNumber }) => contains(CatalogNumber, term)),
        ),
    )
  );
}

/** What fits whatever is chosen has a product of the catalog that goes with no choice. */
const unrelatedMatchup = ({ AlwaysDisplay, ProductMatchups }: BuilderProduct) =>
  AlwaysDisplay ? ProductMatchups?.find((matchup) => StringUtil.isBlank(matchup.RelatedAttributeValueIds)) : undefined;

/** The catalog's product for the choices; none while a choice that matters to it is open. */
export function matchupFor(
  product: BuilderProduct,
  category: BuilderCategory,
  choices: Choices,
): ProductMatchup | undefined {
  const unrelated = unrelatedMatchup(product);
  if (unrelated) return unrelated;
  const wanted = chosenIds(category, choices);
  return product.ProductMatchups?.find((matchup) => {
    const ids = idsOf(matchup);
    return wanted.every((id) => id && ids.includes(id));
  });
}

export interface Entry {
  quantity: number;
  notes: string;
  variant?: ProductVariant;
  minimum?: number;
  multiple?: number;
}

/** What the organisation is told of a chosen product, in the order in which it is sent. */
export function orderLineOf(
  { category, group, product }: ChosenProduct,
  choices: Choices,
  { quantity, notes, variant, minimum, multiple }: Entry,
): BuilderOrderLine {
  const { Attributes = [] } = category;
  return {
    categoryId: category.Id,
    categoryName: category.Name,
    productGroupId: group.Id,
    productGroupName: group.Name,
    productId: product.Id,
    productImage: product.Image,
    productName: product.Name,
    alwaysDisplay: product.AlwaysDisplay,
    minQty: minimum,
    multQty: multiple,
    selectedAttributeValueIds: chosenIds(category, choices),
    selectedAttributes: Object.fromEntries(Attributes.map(({ Name }) => [`"${Name}"`, choices[Name] ?? ''])),
    selectedQuantity: quantity,
    notes,
    ...(variant && { productVariantId: variant.Id, productVariantName: variant.Name }),
  };
}

export function choicesOf({ selectedAttributes }: BuilderOrderLine): Choices {
  return Object.fromEntries(Object.entries(selectedAttributes).map(([name, value]) => [name.slice(1, -1), value]));
}

/** How the organisation describes a line that has no product of the catalog. */
function descriptionOf(category: BuilderCategory, group: BuilderGroup, choices: Choices): string {
  const chosen = (category.Attributes ?? []).map(({ Name }) => `, "${Name}": ${choices[Name] ?? ''}`);
  return `Category: ${category.Name}, Group: ${group.Name}${chosen.join('')}`;
}

const plain = (text: unknown) =>
  String(text ?? '')
    .trim()
    .toLowerCase();

/** How many of a product, as it is chosen, the cart holds, its variants together; undefined for none. */
export function quantitiesInCart(
  lines: readonly CartLine[],
  category: BuilderCategory,
  choices: Choices,
): (group: BuilderGroup, product: BuilderProduct) => number | undefined {
  const held = new Map<string, number>();
  for (const line of lines) {
    const made = plain(line.PB_Item_Data__c);
    const key = made ? `${made}\n${plain(line.Catalog_Number__c)}` : plain(line.PB_Matchup_Mfr_Cat__c);
    if (key) held.set(key, (held.get(key) ?? 0) + Number(line.Quantity_Ordered__c ?? 0));
  }
  return (group, product) => {
    if (!held.size) return undefined;
    const matchup = matchupFor(product, category, choices);
    const keys = [
      `${plain(descriptionOf(category, group, choices))}\n${plain(product.Name)}`,
      plain(matchup && matchupKey(matchup)),
    ];
    const found = keys.filter((key) => held.has(key));
    return found.length ? found.reduce((sum, key) => sum + held.get(key)!, 0) : undefined;
  };
}
