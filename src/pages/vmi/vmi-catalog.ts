import { FilteredList } from '../../components/long-list/filtered-list';
import { isUnverified, productKey } from '../stock-work/work-records';
import type { VmiProduct, VmiProductFilter } from '../stock-work/work-records';
import type { VmiRequests } from './vmi-requests';

const PAGE_SIZE = 25;

/** What the user looks for in a catalog. */
export type CatalogFilter = Omit<VmiProductFilter, 'pageNo' | 'pageSize'>;
export type VmiCatalog = FilteredList<VmiProduct, CatalogFilter>;

/** The products of an account's managed stock, page by page. */
export function createCatalog(requests: VmiRequests, accountNumber: () => string): VmiCatalog {
  const load = async ({ page }: { page: number }, filter: CatalogFilter) => {
    const rows = await requests.getVmiProducts(accountNumber(), { pageNo: page, pageSize: PAGE_SIZE, ...filter });
    return { rows, isLast: rows.length !== PAGE_SIZE };
  };
  // Of some, too little is known to tell them apart.
  return new FilteredList(load, { none: {} }, (product) => (isUnverified(product) ? product : productKey(product)));
}
