import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { logFault } from '../../../services/backend-error';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { CatalogRequests } from '../catalog-requests';
import type { ProductSearch } from '../product-search';
import { sortOptions, sortTextOf } from '../search-sort';
import { SearchFacetBuilder } from './search-facet-builder';
import type { SearchFacet, StockFacet } from './search-facet-builder';

/** Sorts and narrows the search of the results page that it lies over; every choice searches at once. */
@Component({
  selector: 'page-search-filter',
  imports: [IonIcon, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './search-filter.page.html',
  styleUrl: './search-filter.page.scss',
})
export class SearchFilterPage {
  readonly search = input.required<ProductSearch>();
  /** Set by the modal controller. */
  modal?: HTMLIonModalElement;

  private readonly catalog = inject(CatalogRequests);
  private readonly generalData = inject(GeneralDataService);

  /** Nothing can be chosen while a search is under way. */
  protected readonly disabled = computed(() => this.search().isLoading());
  protected readonly sortOptions = sortOptions;
  protected readonly sortBy = computed(() => sortTextOf(this.generalData.getUser()));
  protected readonly categories = computed(() => SearchFacetBuilder.createCategoryFacets(this.search().response()));
  /** The categories from the top level down to that of the result. */
  protected readonly path = computed(
    () => this.search().response()?.Breadcrumb ?? this.search().filter().categories ?? [],
  );
  protected readonly facets = computed(() =>
    SearchFacetBuilder.createFacetList(this.search().response(), this.search().filter().facets),
  );
  private readonly closedSections = signal<ReadonlySet<string>>(new Set());

  protected isOpen(section: string): boolean {
    return !this.closedSections().has(section);
  }

  protected toggleSection(section: string): void {
    this.closedSections.update((sections) =>
      sections.has(section)
        ? new Set([...sections].filter((each) => each !== section))
        : new Set([...sections, section]),
    );
  }

  protected selectedIn({ items }: SearchFacet): string {
    const count = items.filter((item) => item.selected).length;
    return count ? ` (${count})` : '';
  }

  protected doClose(): void {
    void this.modal?.dismiss();
  }

  protected doClearAll(): void {
    void this.search().search({ categories: [], facets: {} });
  }

  protected doSort(sortBy: string): void {
    // Stored for later searches; this one is sorted even if storing fails.
    this.catalog.setSortBy(sortBy).catch(logFault);
    void this.search().search();
  }

  protected goToCategory(categories: string[]): void {
    void this.search().search({ categories });
  }

  protected doFacetUpdate(item: StockFacet, selected: boolean): void {
    this.updateFacets((each) => (each === item ? selected : each.selected));
  }

  protected clearFacetSection({ items }: SearchFacet): void {
    this.updateFacets((each) => each.selected && !items.includes(each));
  }

  private updateFacets(isSelected: (item: StockFacet) => boolean): void {
    const facets = this.facets().map((facet) => ({
      ...facet,
      items: facet.items.map((item) => ({ ...item, selected: isSelected(item) })),
    }));
    void this.search().search({ facets: SearchFacetBuilder.selectionOf(facets) });
  }
}
