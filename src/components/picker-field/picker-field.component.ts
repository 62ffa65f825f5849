/*
 * Shows the current text on a button; a tap opens ListPickerPage through Modals and sends the
 * choice out. The field doesn't change its own value, so the parent has to pass the choice back
 * in.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { Modals } from '../../services/navigation/modals';

/** One of many texts, searched and chosen on a page of its own. It stands in a `form-row`. */
@Component({
  selector: 'picker-field',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" (click)="choose()">
      <span>{{ value() }}</span>
      <ion-icon name="zuv-arrow-down" aria-hidden="true" />
    </button>
  `,
  styleUrl: '../account-field/account-field.component.scss',
  host: { class: 'field-box' },
})
export class PickerFieldComponent {
  readonly value = input.required<string>();
  /**
   * Handed to the list page uncalled, so nothing is loaded from here.
   */
  readonly options = input.required<() => Promise<readonly string[]>>();
  readonly things = input('Items');
  readonly chosen = output<string>();

  private readonly modals = inject(Modals);

  protected async choose(): Promise<void> {
    const choice = await this.modals.open('ListPickerPage', { options: this.options(), things: this.things() });
    // Only undefined counts as no choice; an empty string is still emitted.
    if (choice !== undefined) this.chosen.emit(choice);
  }
}
