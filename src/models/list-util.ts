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
