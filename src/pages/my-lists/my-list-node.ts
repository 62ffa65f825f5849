import type { SObject } from '../../models/general-data';
import { StringUtil } from '../../models/string-util';

/** A product list as the backend sends it. */
export interface ListRecord extends SObject {
  Id: string;
  Catalog_Name__c?: string;
  Catalog_Parent__c?: string;
  Total_Cart_Lines__c?: number;
}

/** A list with the lists directly below it. */
export interface MyListNode extends ListRecord {
  Catalog_Name__c: string;
  children: MyListNode[];
  /** The names of the lists above it, from the top; null for one at the top. */
  breadcrumbs: string | null;
}

export const MAX_ITEMS = 250;

export const hasRoomFor = (list: ListRecord, items: number) => (list.Total_Cart_Lines__c ?? 0) + items <= MAX_ITEMS;

/** Puts each list below its parent, in the given order; lists without a known parent are at the top. */
export function treeOf(records: readonly ListRecord[]): MyListNode[] {
  const nodes = new Map(
    records.map((record) => [
      record.Id,
      { ...record, Catalog_Name__c: record.Catalog_Name__c || 'Unnamed List', children: [], breadcrumbs: null },
    ]),
  );
  const roots: MyListNode[] = [];
  for (const node of nodes.values() as Iterable<MyListNode>)
    (nodes.get(node.Catalog_Parent__c ?? '')?.children ?? roots).push(node);
  nameAncestors(roots, null);
  return roots;
}

function nameAncestors(nodes: MyListNode[], breadcrumbs: string | null): void {
  for (const node of nodes) {
    node.breadcrumbs = breadcrumbs;
    nameAncestors(node.children, breadcrumbs ? `${breadcrumbs} / ${node.Catalog_Name__c}` : node.Catalog_Name__c);
  }
}

/** All lists of a tree, each before those below it. */
export function flatten(nodes: readonly MyListNode[]): MyListNode[] {
  return nodes.flatMap((node) => [node, ...flatten(node.children)]);
}

const isNamed = (node: MyListNode, lowerTerm: string) => node.Catalog_Name__c.toLowerCase().includes(lowerTerm);

/** The lists whose names contain the term, including its blanks. A blank term finds none. */
export function findLists(lists: readonly MyListNode[], term: string): MyListNode[] {
  const lowerTerm = term.toLowerCase();
  return StringUtil.isNotBlank(term) ? lists.filter((list) => isNamed(list, lowerTerm)) : [];
}

/** The lists whose names contain the term, with their parents. */
export function filterTree(nodes: readonly MyListNode[], term: string): readonly MyListNode[] {
  const lowerTerm = term.toLowerCase();
  if (!lowerTerm) return nodes;
  return nodes.flatMap((node) => {
    const children = filterTree(node.children, lowerTerm) as MyListNode[];
    return children.length || isNamed(node, lowerTerm) ? { ...node, children } : [];
  });
}
