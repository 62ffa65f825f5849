import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { FilteredList } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import type { AccountSummary } from '../../../models/account-summary';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { allCatalogs } from '../../stock-work/tool-records';
import type { ToolCatalogFilter, VmiToolCatalog } from '../../stock-work/tool-records';
import { CatalogRowComponent } from '../catalog-row.component';
import { ToolRequests } from '../tool-requests';

const PAGE = 25;

/** An account's catalogs of tools. */
@Component({
  selector: 'page-vmi-tool-catalog-list',
  imports: [
    CatalogRowComponent,
    IonFooter,
    ListPageComponent,
    ListRowDirective,
    LongListComponent,
    PageButtonComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page
      wide
      hideSearch
      headerText="Tool Catalogs"
      [list]="catalogs"
      [resultCount]="catalogs.rows().length"
      (filterButtonClick)="openFilterModal()"
    >
      <long-list
        twoColumns
        [list]="catalogs"
        things="Tool Catalogs"
        [nothing]="
          catalogs.filter().nameFilter
            ? 'No Catalogs Found'
            : 'No tool catalogs yet. To get started, add your first catalog by pressing “Add Tool Catalog”.'
        "
      >
        <tool-catalog-row
          *listRow="let catalog of catalogs.rows()"
          [catalog]="catalog"
          (chosen)="openToolCatalogDetail(catalog)"
        />
      </long-list>
    </list-page>
    <ion-footer><page-button label="Add Tool Catalog" (buttonClick)="addToolCatalog()" /></ion-footer>
  `,
})
export class VmiToolCatalogListPage implements OnInit {
  readonly account = input.required<AccountSummary>();

  private readonly events = injectEvents();
  private readonly messages = inject(Messages);
  private readonly requests = inject(ToolRequests);
  private readonly stack = injectPageStack();

  protected readonly catalogs = new FilteredList(
    async ({ page }, filter: ToolCatalogFilter) => {
      const part = { pageNumber: page, pageSize: PAGE, ...filter };
      const rows = await this.requests.getToolCatalogs(this.account().id!, filter, part);
      return { rows, isLast: rows.length < PAGE };
    },
    { none: allCatalogs, first: () => ({ ...allCatalogs, statusFilter: 'Active' }), clearsSorting: true },
    (catalog) => catalog.toolCatalogId,
  );

  constructor() {
    this.events.on('tools:changed', () => void this.catalogs.apply('clear'));
  }

  ngOnInit(): void {
    void this.catalogs.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Catalog List');
  }

  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.catalogs.filter() };
    await this.catalogs.apply(await this.stack.openModal('VmiToolCatalogListFilterPage', params));
  }

  protected openToolCatalogDetail(catalog: VmiToolCatalog): void {
    void this.stack.open('VmiToolCatalogDetailPage', { account: this.account(), catalog });
  }

  protected async addToolCatalog(): Promise<void> {
    const added = await this.stack.open('VmiToolCatalogCreatePage', { account: this.account() });
    if (added) void this.messages.toast({ message: 'Tool catalog has been added.', duration: 5000, buttons: ['OK'] });
  }
}
