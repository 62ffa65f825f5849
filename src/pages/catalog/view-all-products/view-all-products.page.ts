import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import type { CategoryNode } from '../../../models/search-records';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { SearchService } from '../../../services/organisation/search.service';
import { CategoryListComponent } from './category-list.component';

/** One level of the catalog's categories; without parameters the first, which loads the whole tree. */
@Component({
  selector: 'page-view-all-products',
  imports: [CategoryListComponent, HeaderNavComponent, IonContent, PageHeaderComponent, ScrollToTopDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content scroll-to-top>
      <page-header [headerText]="level().Category" />
      <category-list
        [category]="level()"
        [showViewAll]="!!showViewAll()"
        (viewAll)="showProducts(path() ?? [])"
        (chosen)="openCategory($event)"
      />
    </ion-content>
  `,
})
export class ViewAllProductsPage implements OnInit {
  readonly category = input<CategoryNode>();
  /** The names from the top level down to this one. */
  readonly path = input<string[]>();
  readonly showViewAll = input<boolean>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly searchService = inject(SearchService);
  private readonly stack = injectPageStack();

  protected readonly level = linkedSignal(() => this.category() ?? { Category: 'Product Categories' });

  ngOnInit(): void {
    if (!this.showViewAll() && !this.category()?.Children) void this.load();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'View All Products');
  }

  protected openCategory(category: CategoryNode): void {
    const path = [...(this.path() ?? []), category.Category];
    if (category.Children?.length) void this.stack.open('ViewAllProductsPage', { category, path, showViewAll: true });
    else this.showProducts(path);
  }

  protected showProducts(category: string[]): void {
    void this.stack.open('SearchGridPage', { category });
  }

  private async load(): Promise<void> {
    const { Hierarchy: categories } = await this.messages
      .whileLoading('Loading categories…', () => this.searchService.getCategoryHierarchy())
      .catch(() => ({ Hierarchy: undefined }));
    if (categories) {
      this.level.update((level) => ({ ...level, Children: categories }));
      return;
    }
    const alert = await this.messages.alert({ message: 'There was an error loading the categories.' });
    await alert.onDidDismiss();
    await this.stack.close();
  }
}
