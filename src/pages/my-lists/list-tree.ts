import { inject } from '@angular/core';
import { PagedList } from '../../components/long-list/paged-list';
import type { MyListNode } from './my-list-node';
import { MyListsRequests } from './my-lists-requests';

/** The user's lists as a tree. The rows are the lists at the top level. */
export function injectListTree(): PagedList<MyListNode> {
  const requests = inject(MyListsRequests);
  return new PagedList(async () => ({ rows: await requests.getMyListTree(), isLast: true }), undefined);
}
