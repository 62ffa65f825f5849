import { ChangeDetectionStrategy, Component, computed, input, signal, viewChild } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import { SearchFieldComponent } from '../../../components/search-field/search-field.component';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { injectListTree } from '../list-tree';
import { findLists, flatten } from '../my-list-node';
import type { MyListNode } from '../my-list-node';

/** One level of the user's lists. The top one reads them, and searches all levels by name. */
@Component({
  selector: 'page-my-lists',
  imports: [
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    ListRowDirective,
    LongListComponent,
    PageButtonComponent,
    PageHeaderComponent,
    ScrollToTopDirective,
    SearchFieldComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './my-lists.page.html',
  styleUrl: './my-lists.page.scss',
})
export class MyListsPage {
  /** The list whose level is shown; none at the top. */
  readonly nextList = input<MyListNode>();

  private readonly events = injectEvents();
  private readonly stack = injectPageStack();
  private readonly field = viewChild(SearchFieldComponent);

  // What it shows

  protected readonly lists = injectListTree();
  protected readonly shown = computed(() => this.nextList()?.children ?? this.lists.rows());

  protected readonly isSearching = signal(false);
  protected readonly filterTerm = signal('');
  private readonly all = computed(() => flatten(this.lists.rows()));
  protected readonly found = computed(() => findLists(this.all(), this.filterTerm()));

  // What the user can do

  protected openList(list: MyListNode): void {
    if (list.children.length) void this.stack.open('MyListsPage', { nextList: list });
    else this.openDetails(list);
  }

  protected openDetails(list: MyListNode): void {
    void this.stack.open('MyListDetailsPage', { listId: list.Id });
  }

  protected createList(): void {
    void this.stack.open('CreateNewListPage', { parentId: this.nextList()?.Id });
  }

  protected dismiss(): void {
    this.field()?.blur();
    this.isSearching.set(false);
    this.filterTerm.set('');
  }

  // How it loads

  constructor() {
    this.events.on('tabSwitchedFromMyLists', () => this.dismiss());
    this.events.on('myLists:changed:late', () => !this.nextList() && void this.lists.reload());
  }

  ionViewWillEnter(): void {
    if (!this.nextList()) void this.lists.reload();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'My Lists');
  }
}
