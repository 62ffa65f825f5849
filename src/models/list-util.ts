/** Cuts a list into consecutive groups; an empty list gives one empty group. */
export function breakListIntoGroups<T>(list: readonly T[] | null | undefined, size: number): T[][] {
  const groups = [];
  for (let start = 0; start === 0 || start < (list?.length ?? 0); start += size)
    groups.push(list?.slice(start, start + size) ?? []);
  return groups;
}

/** One page of a list; pages count from 1. */
export function paginateList<T>(list: readonly T[] | null | undefined, page = 1, pageSize = 25): T[] {
  return list?.slice((page - 1) * pageSize, page * pageSize) ?? [];
}

/** The rows of which one of the texts holds the searched one, in any letter case. A blank search finds them all. */
export function findRows<Row>(
  rows: readonly Row[],
  search: string,
  textsOf: (row: Row) => readonly (string | undefined)[],
): readonly Row[] {
  const text = search.toLowerCase();
  return text.trim() ? rows.filter((row) => textsOf(row).some((each) => each?.toLowerCase().includes(text))) : rows;
}

/** Whether two lists hold the same, in any order and however often. */
export function hasSameMembers(a: readonly unknown[], b: readonly unknown[]): boolean {
  const [setA, setB] = [new Set(a), new Set(b)];
  return setA.size === setB.size && [...setA].every((each) => setB.has(each));
}
