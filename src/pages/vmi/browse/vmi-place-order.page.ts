/*
 * Lets the user fill an order from the account's catalog. Each row's order item reports its change
 * to the page, which records it in one shared collection of lines and marks the order as unsaved.
 * The Save button hands over to the order keeping, while "Add to Order" opens the verification
 * page with the complete lines. Filtering and checking out first ask the rendered items whether a
 * quantity is wrong, and the order keeping is given the same check.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, viewChildren } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { BreadcrumbsHeaderComponent } from '../../../components/breadcrumbs-header/breadcrumbs-header.component';
import { injectProblemAlert } from '../../../components/checked-form/problem-alert';
import { FilterHeaderComponent } from '../../../components/filter-header/filter-header.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { HidesTopBandDirective } from '../../../components/hides-top-band.directive';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { VmiProduct } from '../../stock-work/work-records';
import type { OrderInProgress } from '../order-in-progress';
import { OrderKeeping } from '../order-keeping';
import { createCatalog } from '../vmi-catalog';
import { VmiRequests } from '../vmi-requests';
import { BrowsedLines } from './browsed-lines';
import type { LineChange } from './browsed-lines';
import { OrderItemComponent } from './order-item.component';

/** Puts an order, adjustment or count together in the account's catalog. */
@Component({
  selector: 'page-vmi-place-order',
  imports: [
    BreadcrumbsHeaderComponent,
    FilterHeaderComponent,
    HeaderNavComponent,
    HidesTopBandDirective,
    IonContent,
    IonFooter,
    ListRowDirective,
    LongListComponent,
    OrderItemComponent,
    PageButtonComponent,
    ScrollToTopDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart [headerText]="order().kind.title" />
    <ion-content class="wide" hides-top-band scroll-to-top>
      @if (order().type === 'replenishment') {
        <breadcrumbs-header [breadcrumbs]="['VMI Cart', 'Verify']" activeIndex="0" />
      }
      <filter-header
        class="top-band"
        headerText="VMI Product Catalog"
        [resultCount]="catalog.rows().length || (catalog.isComplete() ? 0 : undefined)"
        [filterCount]="catalog.filterCount()"
        (filterButtonClick)="openFilterModal()"
      />
      <long-list twoColumns things="Products" [list]="catalog">
        <order-item
          *listRow="let product of catalog.rows()"
          [product]="product"
          [order]="order()"
          [lines]="lines"
          [displayBinLocation]="hasBins()"
          (lineChange)="changeLine(product, $event)"
        />
      </long-list>
    </ion-content>
    @if (!isKeyboardOpen()) {
      <ion-footer>
        <div class="two-actions">
          <page-button
            inline
            outline
            label="Save"
            [disabled]="keeping.isSaved() && !keeping.isDirty()"
            (buttonClick)="keeping.save()"
          />
          <page-button inline label="Add to Order" [disabled]="!lines.complete().length" (buttonClick)="checkOut()" />
        </div>
      </ion-footer>
    }
  `,
})
export class VmiPlaceOrderPage implements OnInit {
  /**
   * Required, so it can't be read while the fields below are being initialised. They get the
   * signal itself or a function that reads it later.
   */
  readonly order = input.required<OrderInProgress>();

  private readonly alertProblem = injectProblemAlert();
  private readonly events = inject(EventBus);
  private readonly requests = inject(VmiRequests);
  private readonly stack = injectPageStack();

  protected readonly isKeyboardOpen = inject(SoftKeyboard).isOpen;
  /**
   * The account number is read through a function because the order has no value yet when this
   * line runs.
   */
  protected readonly catalog = createCatalog(this.requests, () => this.order().account.pcAccountNumber!);
  /**
   * One row with a bin location is enough to turn the display on for every row, so with a bin in 1
   * of 20 rows all 20 items get true. It is worked out again when the rows change.
   */
  protected readonly hasBins = computed(() => this.catalog.rows().some(({ BinLocation }) => BinLocation));
  /**
   * Holds only the items that are rendered now. A product that a filter has removed has no item
   * here, so its quantity can't be checked any more.
   */
  private readonly items = viewChildren(OrderItemComponent);
  /**
   * Must stay above the order keeping, whose initialiser reads a member of it.
   */
  protected readonly lines = new BrowsedLines(this.order);
  /**
   * The check is wrapped in an arrow function, which keeps `this` and looks at the items when it
   * is called rather than now.
   */
  protected readonly keeping = new OrderKeeping(this.order, this.lines.all, 'Browse', () => this.areQuantitiesRight());

  ngOnInit(): void {
    // The first moment at which the required order can be read. The promise is not awaited, so the
    // page renders while the catalog loads.
    void this.catalog.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Place Order');
  }

  protected async openFilterModal(): Promise<void> {
    // What is wrong must not go out of sight.
    if (!(await this.areQuantitiesRight())) return;
    const currentFilter = this.catalog.filter();
    // The inner await holds everything until the modal has closed. Only then does its answer go to
    // the catalog.
    await this.catalog.apply(await this.stack.openModal('VmiProductFilterPage', { currentFilter }));
  }

  protected changeLine(product: VmiProduct, change: LineChange): void {
    this.lines.change(product, change);
    // Makes Save available again: an order that is saved but dirty gives true && !true, which is
    // false for `disabled`.
    this.keeping.isDirty.set(true);
  }

  protected async checkOut(): Promise<void> {
    // The button only makes sure that at least one line is complete. A wrong quantity in another
    // row has to be caught here, or the user would go on without noticing it.
    if (!(await this.areQuantitiesRight())) return;
    // Both values are read after the check has passed, so they are current. Lines that are not
    // complete stay behind.
    const params = { order: this.order(), products: this.lines.complete(), isBrowsed: true };
    void this.stack.open('VmiOrderVerificationPage', params);
  }

  /** If not, the user is told, and brought to the first wrong one. */
  private async areQuantitiesRight(): Promise<boolean> {
    // With no items rendered, `some` gives false and the quantities count as right.
    if (!this.items().some((item) => item.isQuantityWrong())) return true;
    const message = 'Please check to make sure all required fields are filled out correctly.';
    await this.alertProblem({ message });
    return false;
  }
}
