import type { FastifyInstance } from 'fastify';
import { oneOf } from '../checks';
import type { Org } from '../org';

const sorts = oneOf('score%20desc', 'ProductPopularityCount%20desc', 'ZUVMfrCatalog%20asc');

/** How the user wants products sorted, kept for the next login. */
export default function (_app: FastifyInstance, org: Org): void {
  org.apex.post('/Mobile/StoreSortBy', { newSortBy: sorts }, ({ user, body }) => {
    org.store.update('User', user.Id, { Portal_Search_Sort_By__c: body.newSortBy });
    return 'success';
  });
}
