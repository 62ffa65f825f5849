/*
 * Checks how products are matched to choices, search terms and cart lines, using one small wire
 * category that the tests share. Its four products each stand for a case: one with two colors, one
 * in another size, one that is not shown as a rule, and one that fits whatever is chosen. The
 * tests pass altered copies of the category or other choices to the functions, so the shared
 * records stay as they are.
 */
import type { CartLine } from '../../models/general-data';
import type { BuilderCategory, BuilderProduct } from './builder-records';
import type { Choices } from './open-builder';
import { fittingGroups, isCategoryFound, matchupFor, quantitiesInCart, searchGroups } from './product-match';

const item = (RelatedAttributeValueIds: string, CatalogNumber: string, ShowProduct = true) => ({
  MfrCode: 'Acme',
  CatalogNumber,
  RelatedAttributeValueIds,
  ShowProduct,
});
const product = (Name: string, more: Partial<BuilderProduct>): BuilderProduct => ({ Id: Name, Name, ...more });
/**
 * The id a1v1 is also the beginning of a1v10. Were ids compared as parts of a text, size 12 would
 * wrongly bring up Thick, whose only matchup is for size 10.
 */
const category: BuilderCategory = {
  Id: 'c',
  Name: 'Wire',
  Attributes: [
    { Name: 'Size', Required: true, Values: ['12', '10'], ValueIds: ['a1v1', 'a1v10'] },
    { Name: 'Color', Values: ['Red', 'Blue'], ValueIds: ['a2v1', 'a2v2'] },
  ],
  ProductGroups: [
    {
      Id: 'g',
      Name: 'Copper',
      Products: [
        product('Thin', { ProductMatchups: [item('a1v1,a2v1', 'T-12-R'), item('a1v1,a2v2', 'T-12-B')] }),
        product('Thick', { ProductMatchups: [item('a1v10,a2v1', 'T-10-R')] }),
        product('Unlisted', { ProductMatchups: [item('a1v1,a2v1', 'U-12', false)] }),
        product('Tape', { AlwaysDisplay: true, AllMatchupsEmpty: true, ProductMatchups: [item('', 'TAPE-1')] }),
      ],
    },
  ],
};
const [group] = category.ProductGroups!;
/**
 * The gaps skip Thick and Unlisted.
 */
const [thin, , , tape] = group.Products;
/**
 * Joins with commas across all groups, so an empty text means that no product is left.
 */
const named = (groups: readonly { Products: readonly BuilderProduct[] }[]) =>
  groups.flatMap(({ Products }) => Products.map(({ Name }) => Name)).join();

// Size is required, so a color alone shows nothing. Size 10 with Blue leaves out Thick, which
// comes in Red only, while Tape needs no matching ids. HeaderLevelHideFlag works both ways: it
// lets in Unlisted despite its ShowProduct of false, and drops Tape because all its matchups are
// empty.
it.each<[string, Choices, Partial<BuilderCategory>, string]>([
  ['nothing before what is required is chosen', { Color: 'Red' }, {}, ''],
  ['whole value ids only', { Size: '12' }, {}, 'Thin,Tape'],
  ['what fits every choice', { Size: '10', Color: 'Blue' }, {}, 'Tape'],
  ['also the unlisted, but not what has nothing', { Size: '12' }, { HeaderLevelHideFlag: true }, 'Thin,Unlisted'],
  ['without attributes, what always fits', {}, { Attributes: [] }, 'Tape'],
])('shows %s', (_, choices, more, shown) => {
  expect(named(fittingGroups({ ...category, ...more }, choices))).toBe(shown);
});

// The choices stand for the ids a1v1,a2v1, so t-12-r finds Thin, but t-12-b, which belongs to
// a1v1,a2v2, finds no product. The category is still found by t-12-b, since that search takes no
// account of choices. The groups go in unfiltered, which is why copp, part of the group's name,
// brings up Unlisted too.
it.each([
  ['copp', 'Thin,Thick,Unlisted,Tape'],
  ['TAP', 'Tape'],
  ['t-12-r', 'Thin'],
  ['t-12-b', ''],
  ['tape-1', 'Tape'],
  ['  ', ''],
])('finds by "%s": %s', (term, found) => {
  expect(named(searchGroups([group], term, category, { Size: '12', Color: 'Red' }))).toBe(found);
  expect(isCategoryFound(category, term)).toBe(term.trim() !== '');
});

it('finds a category while a blank is all that has been typed', () => {
  expect(['Building Wire', 'Wire'].map((Name) => isCategoryFound({ Name }, ' '))).toEqual([true, false]);
});

// Without a color its id is empty, and an empty id matches no product. Tape is found all the same,
// because its matchup has no ids and is taken before the choices are looked at.
it('has a product of the catalog for complete choices only, unless it fits any', () => {
  expect(matchupFor(thin, category, { Size: '12', Color: 'Blue' })?.CatalogNumber).toBe('T-12-B');
  expect(matchupFor(thin, category, { Size: '12' })).toBeUndefined();
  expect(matchupFor(tape, category, { Size: '12' })?.CatalogNumber).toBe('TAPE-1');
});

it('counts what the cart holds of a product as it is chosen', () => {
  const line = (quantity: number, more: Partial<CartLine>): CartLine => ({
    Id: String(quantity),
    Quantity_Ordered__c: quantity,
    ...more,
  });
  // Ends after the color's colon, as a description does while no color is chosen.
  const made = 'Category: Wire, Group: Copper, "Size": 12, "Color": ';
  const lines = [
    line(1, { PB_Matchup_Mfr_Cat__c: 'acme||t-12-r' }),
    line(2, { PB_Matchup_Mfr_Cat__c: 'ACME||T-12-R' }),
    line(4, { PB_Matchup_Mfr_Cat__c: 'ACME||T-12-B' }),
    line(5, { PB_Matchup_Mfr_Cat__c: 'ACME||TAPE-1' }),
    line(8, { PB_Item_Data__c: ` ${made.toUpperCase()}`, Catalog_Number__c: 'THIN' }),
    line(16, { PB_Item_Data__c: made, Catalog_Number__c: 'Thick' }),
  ];
  const quantity = (choices: Choices, of = thin) => quantitiesInCart(lines, category, choices)(group, of);
  const choices: Choices[] = [{ Size: '12', Color: 'Red' }, { Size: '12' }, { Size: '10' }];
  // Size 12 in Red is T-12-R, held by the lines of 1 and 2 whatever their case, hence 3. Without a
  // color no matchup applies and the description counts instead: 8 for Thin, while the 16 belong
  // to Thick. Size 10 has no line for Thin, which gives undefined and not 0.
  expect(choices.map((each) => quantity(each))).toEqual([3, 8, undefined]);
  // Tape has the same catalog number for each of the choices, so its 5 do not change.
  expect(choices.map((each) => quantity(each, tape))).toEqual([5, 5, 5]);
});
