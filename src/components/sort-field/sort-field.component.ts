import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { ControlContainer } from '@angular/forms';
import type { FormGroup } from '@angular/forms';
import { SortOption } from '../../models/sort-option';

/**
 * Chooses a field to sort by and its direction. It stands in a `form-row` and sets two controls of the form around
 * it: `sortBy`, and `sortDir` or `sortDirection`.
 */
@Component({
  selector: 'sort-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <select #select (change)="choose(options()[select.selectedIndex])">
      @for (option of options(); track $index) {
        <option [selected]="$index === chosen()">{{ option }}</option>
      }
    </select>
  `,
})
export class SortFieldComponent implements OnInit {
  /** Each as the backend knows it, with its label. */
  readonly fields = input.required<readonly (readonly [field: string, label: string])[]>();

  protected readonly options = computed(() => SortOption.createSortOptions(this.fields()));
  protected readonly chosen = signal(-1);
  private readonly container = inject(ControlContainer);

  ngOnInit(): void {
    const { sortBy, sortDir, sortDirection = sortDir } = this.form.getRawValue();
    this.chosen.set(
      this.options().findIndex((option) => option.sortField === sortBy && option.sortDirection === sortDirection),
    );
  }

  protected choose({ sortField: sortBy, sortDirection }: SortOption): void {
    this.form.patchValue({ sortBy, sortDirection, sortDir: sortDirection });
  }

  private get form(): FormGroup {
    return this.container.control as FormGroup;
  }
}
