import { Directive, inject, input, output } from '@angular/core';
import { FormGroupDirective } from '@angular/forms';
import type { AlertOptions } from '@ionic/angular';
import { Messages } from '../../services/messages';
import { injectProblemFocus } from './problems';

/**
 * A form that is submitted only when it is right. Otherwise every field says what is wrong, and the user is brought to
 * the first. A button outside the form calls `submit`.
 */
@Directive({
  selector: 'form[formGroup][validSubmit]',
  exportAs: 'checkedForm',
  host: { novalidate: '', '(submit)': 'submit()' },
})
export class CheckedFormDirective {
  readonly validSubmit = output<void>();
  /** Says first that something is wrong. */
  readonly problemAlert = input<AlertOptions>();

  private readonly focusFirstProblem = injectProblemFocus();
  private readonly group = inject(FormGroupDirective, { self: true });
  private readonly messages = inject(Messages);

  async submit(): Promise<void> {
    const { form } = this.group;
    if (!form.invalid) {
      this.validSubmit.emit();
      return;
    }
    form.markAllAsDirty();
    form.markAllAsTouched();
    const alert = this.problemAlert();
    if (alert) await (await this.messages.alert(alert)).onDidDismiss();
    this.focusFirstProblem();
  }

  /** Shows what the organisation found wrong, by the names of the controls; a changed field is no longer blamed. */
  showProblems(problems: Record<string, string>): void {
    for (const [name, problem] of Object.entries(problems)) {
      const control = this.group.form.get(name);
      control?.markAsDirty();
      control?.markAsTouched();
      control?.setErrors({ problem });
    }
    this.focusFirstProblem();
  }
}
