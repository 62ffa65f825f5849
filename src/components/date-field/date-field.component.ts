import { ChangeDetectionStrategy, Component, computed, forwardRef, input, signal } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import type { ControlValueAccessor } from '@angular/forms';
import { format, isValid, parseISO } from 'date-fns';

/**
 * A date in the application's own format, chosen with the device's picker. Its value is a year-month-day text,
 * empty without a date. It stands in a `label` and takes `formControl` or `ngModel`.
 */
@Component({
  selector: 'date-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <span class="shown" [class.muted]="!date() || disabled()" aria-hidden="true">{{ shown() }}</span>
    <input
      #field
      type="date"
      [min]="min()"
      [max]="max()"
      [disabled]="disabled()"
      [value]="iso()"
      (input)="take(field)"
      (blur)="leave(field)"
    />
  `,
  styleUrl: './date-field.component.scss',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => DateFieldComponent), multi: true }],
})
export class DateFieldComponent implements ControlValueAccessor {
  readonly min = input('1900-01-01');
  readonly max = input('9999-12-31');
  readonly format = input('MM/dd/yyyy');

  private readonly value = signal('');
  protected readonly disabled = signal(false);
  protected readonly date = computed(() => {
    const date = parseISO(this.value());
    return isValid(date) ? date : undefined;
  });
  protected readonly iso = computed(() => (this.date() ? format(this.date()!, 'yyyy-MM-dd') : ''));
  protected readonly shown = computed(() => (this.date() ? format(this.date()!, this.format()) : 'MM/DD/YYYY'));

  private changed: (value: string) => void = () => undefined;
  private touched: () => void = () => undefined;

  writeValue(value: string | null | undefined): void {
    this.value.set(value ?? '');
  }

  registerOnChange(changed: (value: string) => void): void {
    this.changed = changed;
  }

  registerOnTouched(touched: () => void): void {
    this.touched = touched;
  }

  setDisabledState(disabled: boolean): void {
    this.disabled.set(disabled);
  }

  /** Ignores half-typed dates, and dates outside the range, which some pickers offer all the same. */
  protected take(field: HTMLInputElement): void {
    if (!field.validity.valid) return;
    this.value.set(field.value);
    this.changed(field.value);
  }

  protected leave(field: HTMLInputElement): void {
    field.value = this.iso();
    this.touched();
  }
}
