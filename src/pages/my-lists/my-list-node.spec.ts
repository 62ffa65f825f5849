import { filterTree, findLists, flatten, treeOf } from './my-list-node';
import type { MyListNode } from './my-list-node';

const list = (Id: string, Catalog_Name__c: string, Catalog_Parent__c?: string) => ({
  Id,
  Catalog_Name__c,
  Catalog_Parent__c,
  Total_Cart_Lines__c: 0,
});
/** "Site(Boxes Wire(Reels))" */
const drawn = (nodes: readonly MyListNode[]): string =>
  nodes.map((node) => node.Catalog_Name__c + (node.children.length ? `(${drawn(node.children)})` : '')).join(' ');

const tree = treeOf([
  list('3', 'Reels', '2'),
  list('5', 'Shared', 'not mine'),
  list('1', 'Site'),
  list('4', 'Boxes', '1'),
  list('2', 'Wire', '1'),
  list('6', 'Ring', '7'),
  list('7', 'Ring too', '6'),
]);

it('hangs lists below their parents, whatever comes first', () => {
  expect(drawn(tree)).toBe('Shared Site(Boxes Wire(Reels))');
});

it.each([
  ['EEL', 'Site(Wire(Reels))', 'Site / Wire'],
  ['wire', 'Site(Wire)', 'Site'],
  [' ', '', undefined],
  ['', 'Shared Site(Boxes Wire(Reels))', undefined],
])('finds "%s" by name', (term, found, breadcrumbs) => {
  expect([drawn(filterTree(tree, term)), findLists(flatten(tree), term)[0]?.breadcrumbs]).toEqual([found, breadcrumbs]);
});
