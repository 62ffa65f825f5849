import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonFooter, IonIcon } from '@ionic/angular';
import { FilteredList } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import type { AccountSummary } from '../../../models/account-summary';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { showAnew } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { allTools } from '../../stock-work/tool-records';
import type { ToolFilter, VmiTool, VmiToolCatalog } from '../../stock-work/tool-records';
import { ToolRequests } from '../tool-requests';
import { ToolSummaryComponent } from '../tool-summary.component';

const PAGE = 25;

/** A catalog's settings and tools. */
@Component({
  selector: 'page-vmi-tool-catalog-detail',
  imports: [
    ActionListItemComponent,
    IonFooter,
    IonIcon,
    ListPageComponent,
    ListRowDirective,
    LongListComponent,
    PageButtonComponent,
    PageHeaderComponent,
    ToolSummaryComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page wide hideSearch [list]="tools" [resultCount]="count()" (filterButtonClick)="openFilterModal()">
      <ng-container ngProjectAs="[above]">
        <page-header [headerText]="shown().catalogName" />
        <action-list-item iconName="zuv-settings" title="Catalog Settings" (itemClicked)="editCatalog()" />
        <page-header isMidPageHeader headerText="Tool Inventory" />
      </ng-container>
      <long-list
        twoColumns
        [list]="tools"
        things="Tools"
        [nothing]="
          shown().numberOfTools === 0
            ? 'You don’t have any tools yet. Press “Add Tool” below to begin adding tools to this catalog.'
            : 'No Tools Found'
        "
      >
        <button type="button" class="row roomy" *listRow="let tool of tools.rows()" (click)="openToolDetails(tool)">
          <tool-summary class="text" [tool]="tool" />
          <span class="end">
            <span class="status" [class.good]="tool.isActive" [class.error]="!tool.isActive">
              {{ tool.isActive ? 'Active' : 'Inactive' }}
            </span>
            <span class="status" [class.good]="tool.isAvailable" [class.error]="!tool.isAvailable">
              {{ tool.isAvailable ? 'Available' : 'Unavailable' }}
            </span>
          </span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </long-list>
    </list-page>
    <ion-footer><page-button label="Add Tool" (buttonClick)="addTool()" /></ion-footer>
  `,
  styles: `
    @container app (width < 60lh) {
      .row > .end {
        justify-content: flex-start;
        padding-left: 68px; /* below the texts */
      }
    }
  `,
})
export class VmiToolCatalogDetailPage implements OnInit {
  readonly account = input.required<AccountSummary>();
  readonly catalog = input.required<VmiToolCatalog>();

  private readonly events = injectEvents();
  private readonly messages = inject(Messages);
  private readonly requests = inject(ToolRequests);
  private readonly stack = injectPageStack();

  protected readonly shown = linkedSignal(() => this.catalog());
  protected readonly tools = new FilteredList(
    async ({ page }, filter: ToolFilter) => {
      const part = { pageNumber: page, pageSize: PAGE, ...filter };
      const rows = await this.requests.getTools(this.account().id!, filter, this.catalog().toolCatalogId, part);
      return { rows, isLast: rows.length < PAGE };
    },
    { none: allTools, first: () => ({ ...allTools, status: 'Active' }), clearsSorting: true },
    (tool) => tool.toolId,
  );
  /** How many tools a filter finds is known at the end of the list: until then, those that have come are counted. */
  protected readonly count = computed(() => {
    const all = this.tools.filterCount() || this.tools.isComplete() ? undefined : this.shown().numberOfTools;
    return all ?? this.tools.rows().length;
  });

  constructor() {
    this.events.on('tools:changed', (what) => {
      if (what !== 'tool') return;
      this.shown.update((catalog) => ({ ...catalog, numberOfTools: undefined })); // not known any more
      void this.tools.apply('clear');
    });
    this.events.on('tools:changed:late', () => void this.readAgain());
  }

  ngOnInit(): void {
    void this.tools.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Catalog List');
  }

  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.tools.filter() };
    await this.tools.apply(await this.stack.openModal('VmiToolListFilterPage', params));
  }

  protected async editCatalog(): Promise<void> {
    const params = { account: this.account(), catalog: this.shown() };
    const updated = await this.stack.openModal('VmiToolCatalogCreatePage', params);
    if (!updated) return;
    this.shown.set(updated);
    this.confirm('Tool catalog has been updated.');
  }

  protected async addTool(): Promise<void> {
    const params = { account: this.account(), catalog: this.shown() };
    if (await this.stack.open('VmiAddToolPage', params)) this.confirm('Tool has been added.');
  }

  protected openToolDetails(tool: VmiTool): void {
    void this.stack.open('VmiToolDetailPage', { account: this.account(), catalog: this.shown(), tool });
  }

  private readAgain(): Promise<void> {
    const { toolCatalogId } = this.shown();
    return showAnew(this.shown, () => this.requests.findToolCatalog(this.account().id!, toolCatalogId));
  }

  private confirm(message: string): void {
    void this.messages.toast({ message, duration: 5000, buttons: ['OK'] });
  }
}
