/*
 * Acts as a form control whose value is the text of a job, not its record or id. The form writes
 * the text in through `writeValue`; a choice in the `JobPickerPage` modal goes back out through
 * the callback that the form has registered.
 */
import { ChangeDetectionStrategy, Component, forwardRef, inject, signal } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import type { ControlValueAccessor } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { Modals } from '../../services/navigation/modals';
import { jobText } from './job';

/** A job by its name, or number if it has none, chosen in the job picker. It stands in a `form-row`. */
@Component({
  selector: 'job-field',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" (click)="openJobPicker()">
      <span>{{ jobName() || 'None' }}</span>
      <ion-icon name="zuv-arrow-down" aria-hidden="true" />
    </button>
  `,
  styleUrl: '../../components/account-field/account-field.component.scss',
  host: { class: 'field-box' },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => JobFieldComponent), multi: true }],
})
export class JobFieldComponent implements ControlValueAccessor {
  private readonly modals = inject(Modals);
  protected readonly jobName = signal('');
  /**
   * Does nothing until the form registers its own callback, so a choice needs no check for one.
   */
  private changed: (jobName: string) => void = () => undefined;
  private touched: () => void = () => undefined;

  writeValue(jobName: string | null): void {
    // A null from the form becomes an empty text, for which the template shows "None".
    this.jobName.set(jobName ?? '');
  }

  registerOnChange(changed: (jobName: string) => void): void {
    this.changed = changed;
  }

  registerOnTouched(touched: () => void): void {
    this.touched = touched;
  }

  /**
   * Closing the picker without a choice keeps the former job, yet still counts as a touch. A job
   * without a name but with the number "1042" sets "1042" as the value.
   */
  protected async openJobPicker(): Promise<void> {
    const job = await this.modals.open('JobPickerPage');
    if (job) {
      this.jobName.set(jobText(job));
      this.changed(this.jobName());
    }
    this.touched();
  }
}
