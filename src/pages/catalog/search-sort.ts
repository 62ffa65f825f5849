import type { User } from '../../models/general-data';
import type { SearchSorting } from '../../models/search-records';

/** The user's way of sorting is kept as a field and "asc" or "desc", joined by "%20". */
export const sortOptions = [
  { label: 'Relevance', value: 'score%20desc' },
  { label: 'Popularity', value: 'ProductPopularityCount%20desc' },
  { label: 'Catalog Number', value: 'ZUVMfrCatalog%20asc' },
];

export function sortTextOf(user: Pick<User, 'Portal_Search_Sort_By__c'>): string {
  return user.Portal_Search_Sort_By__c || sortOptions[0].value;
}

/** None for relevance, which is the search service's own order. */
export function sortingOf(text: string): SearchSorting[] | null {
  const [fieldName, direction] = text.split('%20');
  return fieldName === 'score' ? null : [{ fieldName, direction: direction === 'asc' ? 'Ascending' : 'Descending' }];
}
