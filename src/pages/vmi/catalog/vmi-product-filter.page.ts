/*
 * Asks for a catalog number, a manufacturer code and a description to filter products by. The page
 * only supplies the fields and the current filter. Both go to the shared filter form, and nothing
 * here fills the controls or closes the page. The lengths are limited in the inputs alone, as the
 * controls have no validators.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { FilterFormComponent } from '../../../components/filter-form/filter-form.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import type { FilterAnswer } from '../../../components/long-list/filtered-list';
import { EventBus } from '../../../services/events';
import type { CatalogFilter } from '../vmi-catalog';

/** Which products of managed stock a list shows. */
@Component({
  selector: 'page-vmi-product-filter',
  imports: [FilterFormComponent, FormRowComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <filter-form headerText="Filter Items" [formGroup]="form" [currentFilter]="currentFilter()">
      <form-row label="Catalog #"><input formControlName="catalogNumber" maxlength="35" /></form-row>
      <form-row label="MFR Code"><input formControlName="mfrCode" maxlength="5" /></form-row>
      <form-row label="Description"><input formControlName="description" maxlength="255" /></form-row>
    </filter-form>
  `,
})
export class VmiProductFilterPage {
  /**
   * Has no field at runtime. It declares what kind of answer an opener gets.
   */
  declare readonly closesWith: FilterAnswer<CatalogFilter>;
  /**
   * Openers pass it by this exact name in the modal's parameters.
   */
  readonly currentFilter = input.required<CatalogFilter>();

  private readonly events = inject(EventBus);

  /**
   * Every control starts as null, meaning nothing entered.
   */
  protected readonly form = new FormGroup({
    catalogNumber: new FormControl<string | null>(null),
    mfrCode: new FormControl<string | null>(null),
    description: new FormControl<string | null>(null),
  });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Product Filter');
  }
}
