import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ControlContainer, FormGroupDirective, ReactiveFormsModule } from '@angular/forms';
import { DateFieldComponent } from '../date-field/date-field.component';
import { FormRowComponent } from '../form-row/form-row.component';
import { PageHeaderComponent } from '../page-header/page-header.component';

/** A titled pair of fields in a filter: from one day, month or amount to another. */
@Component({
  selector: 'range-fields',
  imports: [DateFieldComponent, FormRowComponent, PageHeaderComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <page-header isMidPageHeader [headerText]="headerText()" />
    <div class="form-pair">
      @if (of() === 'amounts') {
        <form-row label="Min"><input inputmode="decimal" [formControlName]="start()" /></form-row>
        <form-row label="Max"><input inputmode="decimal" [formControlName]="end()" /></form-row>
      } @else {
        <form-row label="Start Date">
          <date-field [monthOnly]="of() === 'months'" [formControlName]="start()" />
        </form-row>
        <form-row label="End Date">
          <date-field [monthOnly]="of() === 'months'" [formControlName]="end()" />
        </form-row>
      }
    </div>
  `,
  // The fields belong to the form of the page.
  viewProviders: [{ provide: ControlContainer, useExisting: FormGroupDirective }],
  host: { style: 'display: block' },
})
export class RangeFieldsComponent {
  readonly headerText = input.required<string>();
  readonly of = input<'days' | 'months' | 'amounts'>('days');
  /** The names of the two controls in the form. */
  readonly start = input.required<string>();
  readonly end = input.required<string>();
}
