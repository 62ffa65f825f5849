/*
 * Lets the user choose which orders a list shows, through a form whose controls are named after
 * the members of the filter. The choice of who placed an order and the choice of source depend on
 * each other: a person forces web orders, and a locked list stays with VMI. Statuses are loaded
 * when the page opens, and the form doesn't wait for them.
 */
import { ChangeDetectionStrategy, Component, OnInit, booleanAttribute, inject, input, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { AccountFieldComponent } from '../../../components/account-field/account-field.component';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { PickerFieldComponent } from '../../../components/picker-field/picker-field.component';
import { RangeFieldsComponent } from '../../../components/range-fields/range-fields.component';
import type { AccountSummary } from '../../../models/account-summary';
import { Messages } from '../../../services/messages';
import type { OrderListFilter } from '../order-list-filter';
import { OrderRequests } from '../order-requests';

/**
 * Serves both as the name of the empty source and as the choice that means no particular person,
 * so it must match the first of the offered names.
 */
const ALL = 'All';

/** What a list of orders shows. Other lists of orders open it, too. */
@Component({
  selector: 'page-order-filter',
  imports: [
    AccountFieldComponent,
    FilterFormComponent,
    FormRowComponent,
    PickerFieldComponent,
    RangeFieldsComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './order-filter.page.html',
})
export class OrderFilterPage implements OnInit {
  declare readonly closesWith: FilterAnswer<OrderListFilter>;
  readonly currentFilter = input.required<OrderListFilter>();
  /**
   * Keeps the source at VMI and its field disabled; the bare attribute counts as true.
   */
  readonly vmiLock = input(false, { transform: booleanAttribute });
  /** Who has placed orders, with "All" before them. */
  readonly placedByFilterOptions = input<() => Promise<readonly string[]>>();

  private readonly messages = inject(Messages);
  private readonly requests = inject(OrderRequests);

  /**
   * The codes are the values of the filter's source, and the empty one leaves no source out. Names
   * are for display only.
   */
  protected readonly sources = [
    { code: '', name: ALL },
    { code: 'store', name: 'Store Order' },
    { code: 'web', name: 'Web Order' },
    { code: 'VMI', name: 'VMI' },
    { code: 'CCS', name: 'Vodireve' },
  ] as const;
  /**
   * Has the same form as the loader of names above, but offers none.
   */
  protected readonly nobody = async (): Promise<readonly string[]> => [];
  protected readonly orderStatuses = signal<string[]>([]);
  protected readonly form = new FormGroup({
    sortDirection: new FormControl('DESC'),
    placedByFilter: new FormControl<string | null>(null),
    orderFilter: new FormControl<string | null>(null),
    account: new FormControl<AccountSummary | null>(null),
    catalogNumberFilter: new FormControl<string | null>(null),
    jobNameFilter: new FormControl<string | null>(null),
    statusFilter: new FormControl(''),
    sourceFilter: new FormControl(''),
    poNumberFilter: new FormControl<string | null>(null),
    orderDateStart: new FormControl(''),
    orderDateEnd: new FormControl(''),
    totalStart: new FormControl<string | null>(null),
    totalEnd: new FormControl<string | null>(null),
  });

  /**
   * Runs here and not in the constructor because the inputs, one of them required, can't be read
   * before they are set.
   */
  ngOnInit(): void {
    const { sourceFilter } = this.form.controls;
    // A filter that already names a person starts with the source disabled, just as if the person
    // had been chosen now. Angular leaves disabled controls out of the form's value, but not out
    // of its raw value.
    if (this.vmiLock() || this.currentFilter().placedByFilter) sourceFilter.disable();
    void this.loadStatuses();
  }

  /** Choosing a person limits the filter to web orders: only they record who placed them. */
  protected choosePlacedBy(choice: string): void {
    const { placedByFilter, sourceFilter } = this.form.controls;
    const isPerson = choice !== ALL;
    // Must come before the person is stored below, as the old value tells whether the source was
    // forced. Going from a person to "All" resets the source to all, or to VMI if locked; choosing
    // "All" with no person before keeps a source such as "store".
    if (isPerson) sourceFilter.setValue('web');
    else if (placedByFilter.value) sourceFilter.setValue(this.vmiLock() ? 'VMI' : '');
    // "All" is stored as null, never as a name to filter by.
    placedByFilter.setValue(isPerson ? choice : null);
    if (isPerson || this.vmiLock()) sourceFilter.disable();
    else sourceFilter.enable();
  }

  /** If they can't be loaded, the rest of the filter still works. */
  private async loadStatuses(): Promise<void> {
    // The catch turns a failure into an empty list, so the caller can ignore the promise.
    const statuses = await this.messages
      .whileLoading('Loading statuses…', () => this.requests.getOrderStatusFilterOptions())
      .catch((): string[] => []);
    // The status chosen before must stay in the list.
    const chosen = this.currentFilter().statusFilter;
    // With "Open" chosen and only "Closed" loaded, the list is "Open", "Closed"; after a failure
    // it is just "Open". An empty choice adds nothing.
    this.orderStatuses.set(chosen && !statuses.includes(chosen) ? [chosen, ...statuses] : statuses);
  }
}
