import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  forwardRef,
  input,
  signal,
} from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import type { ControlValueAccessor } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { format, isValid, parseISO } from 'date-fns';

/**
 * A date in the application's own format, chosen with the device's picker. Its value is a year-month-day text, or with
 * `monthOnly` a year-month text, empty without a date. It stands in a `form-row` and takes `formControl` or `ngModel`.
 */
@Component({
  selector: 'date-field',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <span class="shown" [class.muted]="!date() || disabled()" aria-hidden="true">{{ shown() }}</span>
    <ion-icon name="zuv-calendar" aria-hidden="true" />
    <input
      #field
      [type]="monthOnly() ? 'month' : 'date'"
      pattern="\\d{4}-\\d{2}"
      [min]="inputText(min())"
      [max]="inputText(max())"
      [disabled]="disabled()"
      [value]="iso()"
      (input)="take(field)"
      (blur)="leave(field)"
    />
  `,
  styleUrl: './date-field.component.scss',
  host: { class: 'field-box' },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => DateFieldComponent), multi: true }],
})
export class DateFieldComponent implements ControlValueAccessor {
  readonly min = input('1900-01-01');
  readonly max = input('9999-12-31');
  readonly monthOnly = input(false, { transform: booleanAttribute });
  readonly format = input<string>();

  private readonly value = signal('');
  protected readonly disabled = signal(false);
  protected readonly date = computed(() => {
    const date = parseISO(this.value());
    return isValid(date) ? date : undefined;
  });
  protected readonly iso = computed(() => this.inputText(this.date() ? format(this.date()!, 'yyyy-MM-dd') : ''));
  protected readonly shown = computed(() => {
    const usual = this.monthOnly() ? 'MM/yyyy' : 'MM/dd/yyyy';
    return this.date() ? format(this.date()!, this.format() ?? usual) : usual.toUpperCase();
  });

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

  /** The part of a year-month-day text that the device's picker takes. */
  protected inputText(day: string): string {
    return this.monthOnly() ? day.slice(0, 7) : day;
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
