import type { Place, RowsPage } from './paged-list';

/**
 * The next rows of a list that is filtered here: reads on until some fit or the list ends, but not for a user who has
 * left or filtered anew. A list without a page size ends with an empty page.
 */
export async function readOn<Row>(
  from: Place,
  read: (page: number) => Promise<Row[]>,
  fits: (row: Row) => boolean,
  isAwaited: () => boolean,
  pageSize = 1,
): Promise<RowsPage<Row>> {
  for (let page = Number(from.more ?? 1); ; page++) {
    const all = await read(page);
    const rows = all.filter(fits);
    const isLast = all.length < pageSize;
    if (isLast || rows.length || !isAwaited()) return { rows, isLast, more: String(page + 1) };
  }
}
