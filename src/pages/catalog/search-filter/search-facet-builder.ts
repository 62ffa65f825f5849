import type { SearchResponse, SelectedFacets } from '../../../models/search-records';

export interface CategoryFacet {
  name: string;
  label: string;
}

/** One value of any facet field, the stock status among them. */
export interface StockFacet {
  name: string;
  label: string;
  selected: boolean;
}

export interface SearchFacet {
  /** The field's name in the search service. */
  facetTitle: string;
  name: string;
  items: StockFacet[];
}

const spacedSlash = (text: string) => text.replace('/', '/ ');
const valueNames: Record<string, string> = { S: 'Stock', X: 'Non-Stock' };

/** Turns an answer of the search service into what its filter offers. */
export class SearchFacetBuilder {
  /** The categories one level below the result. */
  static createCategoryFacets(response?: SearchResponse): CategoryFacet[] {
    return byName(response?.Metadata?.Categories ?? [], (category) => category.Category).map(
      ({ Category: name, Total: total }) => ({ name, label: `${name} (${total ?? 0})` }),
    );
  }

  /** The facets whose fields the answer describes, in the order that it gives them. */
  static createFacetList(response: SearchResponse | undefined, selected: SelectedFacets | null): SearchFacet[] {
    const fields = new Map(response?.Metadata?.Fields?.map((field) => [field.Name, field]));
    return Object.entries(response?.Facets ?? {})
      .flatMap(([facetTitle, counts]) => {
        const field = fields.get(facetTitle);
        return field ? { facetTitle, counts, field } : [];
      })
      .sort((a, b) => (a.field.Priority ?? Infinity) - (b.field.Priority ?? Infinity) || 0)
      .map(({ facetTitle, counts, field }) => ({
        facetTitle,
        name: spacedSlash(field.DisplayName ?? facetTitle),
        items: SearchFacetBuilder.createFacetItem(selected?.[facetTitle] ?? [], counts),
      }));
  }

  static createFacetItem(selected: string[], counts: Record<string, number>): StockFacet[] {
    // A chosen value stays in the list even if no product has it any more, so that it can be unticked.
    const values = { ...Object.fromEntries(selected.map((name) => [name, 0])), ...counts };
    return byName(Object.entries(values), ([name]) => name).map(([name, count]) => ({
      name,
      label: `${valueNames[name] ?? spacedSlash(name)} (${count})`,
      selected: selected.includes(name),
    }));
  }

  /** What the search is asked for: only the facets that have a choice. */
  static selectionOf(facets: SearchFacet[]): SelectedFacets {
    return Object.fromEntries(
      facets
        .map(({ facetTitle, items }) => [facetTitle, items.filter((item) => item.selected).map((item) => item.name)])
        .filter(([, names]) => names.length),
    );
  }
}

/** Ordered without regard to case. */
function byName<T>(entries: T[], nameOf: (entry: T) => string): T[] {
  const keyed = entries.map((entry) => ({ entry, key: nameOf(entry).toUpperCase() }));
  return keyed.sort((a, b) => (a.key < b.key ? -1 : a.key > b.key ? 1 : 0)).map(({ entry }) => entry);
}
