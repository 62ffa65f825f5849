/*
 * Shows the tools of one catalog in a list that is read in pages, lets the user tick some and
 * passes them to the verification page. The transaction type decides both the wording and which
 * tools are listed. Ticked tools live in a map of their own, apart from the list, so a new filter
 * changes the rows but not the selection. Each ticked tool later gets its photo added in that map.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, computed, inject, input, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { BreadcrumbsHeaderComponent } from '../../../components/breadcrumbs-header/breadcrumbs-header.component';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FilteredList } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { readOn } from '../../../components/long-list/read-on';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { allTools, availabilityText, isCheckout, mayTakePart } from '../../stock-work/tool-records';
import type { ToolFilter, VmiTool, VmiToolCatalog } from '../../stock-work/tool-records';
import type { ToolTransactionType } from '../../stock-work/work-records';
import { ToolPhotos } from '../tool-photos';
import { ToolRequests } from '../tool-requests';
import { ToolSummaryComponent } from '../tool-summary.component';

/**
 * Serves as the page size of the request and as the last argument of readOn, so that both work
 * with the same number.
 */
const PAGE = 50;

/** Picks tools to be taken or returned from their catalog. */
@Component({
  selector: 'page-vmi-tool-check-in-out-browse',
  imports: [
    BreadcrumbsHeaderComponent,
    IonFooter,
    ListPageComponent,
    ListRowDirective,
    LongListComponent,
    PageButtonComponent,
    ToolSummaryComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <list-page
      wide
      hideSearch
      [barText]="out() ? 'Tool Checkout' : 'Tool Check-in'"
      headerText="Tool Catalog Inventory"
      [caption]="catalog().catalogName"
      [list]="tools"
      [resultCount]="catalog().numberOfTools"
      (filterButtonClick)="openFilterModal()"
    >
      <breadcrumbs-header above [breadcrumbs]="['Tool Cart', out() ? 'Checkout' : 'Check-in']" activeIndex="0" />
      <long-list twoColumns [list]="tools" things="Tools">
        <label class="choice" *listRow="let tool of tools.rows()">
          <input #box type="checkbox" [checked]="chosen().has(tool.toolId)" (change)="choose(tool, box.checked)" />
          <tool-summary [tool]="tool">
            <span class="availability" [class.in-stock]="tool.isAvailable">{{ availabilityText(tool) }}</span>
          </tool-summary>
        </label>
      </long-list>
    </list-page>
    <ion-footer>
      <page-button
        [label]="out() ? 'Check Out Tool(s)' : 'Check In Tool(s)'"
        [disabled]="!chosen().size"
        (buttonClick)="goToVerification()"
      />
    </ion-footer>
  `,
  styles: `
    .availability {
      white-space: pre-line;
    }
  `,
})
export class VmiToolCheckInOutBrowsePage implements OnInit {
  readonly type = input.required<ToolTransactionType>();
  readonly accountId = input.required<string>();
  readonly catalog = input.required<VmiToolCatalog>();

  private readonly destroyRef = inject(DestroyRef);
  private readonly events = inject(EventBus);
  private readonly photos = inject(ToolPhotos);
  private readonly requests = inject(ToolRequests);
  private readonly stack = injectPageStack();

  /**
   * A template sees just the members of its class, so the imported function needs this field.
   */
  protected readonly availabilityText = availabilityText;
  protected readonly out = computed(() => isCheckout(this.type()));
  /** By their ids, whatever the list shows now. */
  protected readonly chosen = signal<ReadonlyMap<string, VmiTool>>(new Map());
  /**
   * The type is written out because the initializer mentions this.tools, which the compiler could
   * not infer from itself. Tools that may not take part in this transaction are dropped after they
   * arrive, so a page of 50 can add fewer than 50 rows. The check before PAGE holds while the page
   * exists and the very same filter object is set; an equal copy counts as a different filter.
   */
  protected readonly tools: FilteredList<VmiTool, ToolFilter> = new FilteredList(
    (place, filter: ToolFilter) =>
      readOn(
        place,
        (pageNumber) => {
          // The filter is spread last, so a field in it called pageNumber or pageSize would
          // override the paging.
          const part = { pageNumber, pageSize: PAGE, ...filter };
          return this.requests.getTools(this.accountId(), filter, this.catalog().toolCatalogId, part);
        },
        (tool) => mayTakePart(tool, this.type()),
        () => !this.destroyRef.destroyed && this.tools.filter() === filter,
        PAGE,
      ),
    { none: allTools, clearsSorting: true },
    (tool) => tool.toolId,
  );

  constructor() {
    // Given as a function so that the selection at the time of leaving counts, not the empty one
    // of the constructor.
    askBeforeLosing(() => this.chosen().size > 0);
  }

  /**
   * Reading needs the required inputs, which throw if read before they are set, so it can't start
   * in the constructor.
   */
  ngOnInit(): void {
    void this.tools.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Catalog List');
  }

  /**
   * Leaves the selection alone: a ticked tool that the new filter hides stays chosen and still
   * goes to verification.
   */
  protected async openFilterModal(): Promise<void> {
    const params = { currentFilter: this.tools.filter(), hideStatusFilter: true };
    await this.tools.apply(await this.stack.openModal('VmiToolListFilterPage', params));
  }

  /**
   * Chooses the tool at once and adds its photo when that arrives, so the button does not wait for
   * the photo.
   */
  protected async choose(tool: VmiTool, isChosen: boolean): Promise<void> {
    const { toolId } = tool;
    // Builds a new map because a signal compares by reference and would not notice a change inside
    // the old one. The id is removed first and then appended, so it is held once and in order of
    // ticking: tick A and B, untick A and tick it again, and the order is B, A.
    this.chosen.update((chosen) => {
      const others = [...chosen].filter(([id]) => id !== toolId);
      return new Map(isChosen ? [...others, [toolId, tool]] : others);
    });
    if (!isChosen) return;
    // It stays with the tool when the connection is lost.
    const toolImage = await this.photos.find(tool);
    // The tool may have been unticked while its photo was loading; without the has() check it
    // would come back. Returning the same map then triggers no update. Setting an existing id
    // keeps its place, and the spread leaves the object in the list unchanged.
    this.chosen.update((chosen) => (chosen.has(toolId) ? new Map(chosen).set(toolId, { ...tool, toolImage }) : chosen));
  }

  /**
   * Takes a snapshot in order of ticking. A photo that arrives after this call is not in the array
   * passed on. The button is disabled while nothing is chosen, so there is at least one tool.
   */
  protected goToVerification(): void {
    void this.stack.open('VmiToolCheckInOutVerificationPage', {
      type: this.type(),
      accountId: this.accountId(),
      tools: [...this.chosen().values()],
      catalogId: this.catalog().toolCatalogId,
    });
  }
}
