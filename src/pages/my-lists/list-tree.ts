import { inject } from '@angular/core';
import { PagedList } from '../../components/long-list/paged-list';
import type { MyListNode } from './my-list-node';
import { MyListsRequests } from './my-lists-requests';

/** The user's lists, for a page that shows them: the rows are those at the top. `reload` reads them. */
export function injectListTree(): PagedList<MyListNode> {
  const requests = inject(MyListsRequests);
  return new PagedList(async () => ({ rows: await requests.getMyListTree(), isLast: true }), undefined);
}
