import {
  ChangeDetectionStrategy,
  ChangeDetectorRef,
  Component,
  computed,
  effect,
  inject,
  input,
  output,
} from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, ValueChangeEvent } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { StringUtil } from '../../models/string-util';
import { Messages } from '../../services/messages';
import { DateFieldComponent } from '../date-field/date-field.component';
import { EnterEndsFieldDirective } from '../enter-ends-field.directive';
import { FormRowComponent } from '../form-row/form-row.component';
import { ScanButtonComponent } from '../scan-button/scan-button.component';
import type { FormControlConfig } from './form-control-config';
import { FormUtil } from './form-util';

/** Draws one field of a form from its configuration, and says under it what is wrong with its value. */
@Component({
  selector: 'custom-form-item',
  imports: [
    DateFieldComponent,
    EnterEndsFieldDirective,
    FormRowComponent,
    IonIcon,
    ReactiveFormsModule,
    ScanButtonComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './custom-form-item.component.html',
  styleUrl: './custom-form-item.component.scss',
})
export class CustomFormItemComponent {
  readonly formControlConfig = input.required<FormControlConfig>();
  /** Holds the control that the configuration names. */
  readonly form = input.required<FormGroup>();
  /** A record that gets every new value in its field `boundField`. */
  readonly boundObject = input<Record<string, unknown>>();
  readonly boundField = input<string>();
  readonly iconButtonClick = output<void>();

  private readonly messages = inject(Messages);
  private readonly view = inject(ChangeDetectorRef);

  protected readonly customItemFormControl = computed(
    () => this.form().controls[this.formControlConfig().formControlName] as FormControl | undefined,
  );
  protected readonly choices = computed(() => {
    const { selectOptions, sortSelectOptions } = this.formControlConfig();
    return selectOptions ?? sortSelectOptions?.map((option, value) => ({ label: String(option), value })) ?? [];
  });
  /** Whether a choice such as "Any" has an empty value. */
  protected readonly hasEmptyChoice = computed(() => this.choices().some(({ value }) => this.isEmpty(value)));

  constructor() {
    effect((onCleanup) => {
      const control = this.customItemFormControl();
      if (!control) return;
      const config = this.formControlConfig();
      const validator = () => FormUtil.getFormControlErrors(control, config);
      control.addValidators(validator);
      control.updateValueAndValidity({ emitEvent: false });
      const changes = control.events.subscribe((event) => {
        if (event instanceof ValueChangeEvent) this.copyValue(control.value);
        this.view.markForCheck();
      });
      onCleanup(() => {
        control.removeValidators(validator);
        changes.unsubscribe();
      });
    });
  }

  protected getErrorMessage(control: FormControl): string {
    return control.dirty && control.errors ? FormUtil.getErrorMessage(control, this.formControlConfig()) : '';
  }

  /** Not computed once: the year may turn meanwhile. */
  protected lastDate(): string {
    const maxYear = new Date().getFullYear() + (this.formControlConfig().futureYears ? 100 : 0);
    return `${maxYear}-12-31`;
  }

  protected isOn({ value }: FormControl): boolean {
    return value === true || Number(value) === 1;
  }

  /** Takes digits only; anything else typed or pasted leaves the field as it was. */
  protected takeDigits(field: HTMLInputElement, control: FormControl): void {
    if (/^\d*$/.test(field.value)) {
      control.markAsDirty();
      control.setValue(field.value);
    } else field.value = control.value ?? '';
  }

  protected isEmpty(value: unknown): boolean {
    return (value ?? '') === '';
  }

  /**
   * A choice's value. Undefined, null and '' all mean empty, but the select finds only the one that the control holds.
   */
  protected asHeld(control: FormControl, value: unknown): unknown {
    return this.isEmpty(value) && this.isEmpty(control.value) ? control.value : value;
  }

  protected async chooseScanned(scanned: string, control: FormControl): Promise<void> {
    control.markAsDirty();
    const choice = this.choices().find(({ label }) => label === scanned);
    if (choice) control.setValue(choice.value);
    else await this.messages.alert({ message: "The scanned text doesn't match any options." });
  }

  private copyValue(value: unknown): void {
    const record = this.boundObject();
    const field = this.boundField();
    if (record && StringUtil.isNotBlank(field)) record[field] = value;
  }
}
