/*
 * Shows a label and a forward arrow as one button.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';

/** The way back to where a part of the order can be changed. */
@Component({
  selector: 'edit-row',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" class="row" (click)="edit.emit()">
      <span class="text">{{ label() }}</span>
      <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
    </button>
  `,
  styles: `
    .row {
      min-height: 48px;
      color: var(--zuv-theme);
      font-weight: 600;
    }
  `,
})
export class EditRowComponent {
  readonly label = input.required<string>();
  /**
   * Fires without data, and nothing here navigates: the parent has to know which part this row
   * stands for and open it.
   */
  readonly edit = output<void>();
}
