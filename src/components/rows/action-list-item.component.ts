import { ChangeDetectionStrategy, Component, booleanAttribute, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';

/** A row that starts an action, such as "Add New Address". What stands inside its element follows the title. */
@Component({
  selector: 'action-list-item',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" class="row" [disabled]="disabled()" (click)="itemClicked.emit()">
      <ion-icon class="leading" [name]="iconName()" aria-hidden="true" />
      <span class="text">{{ title() }}<ng-content /></span>
      <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    .leading {
      padding: 8px;
      border-radius: 50%;
      background: var(--zuv-theme);
      color: #fff;
      font-size: 20px;
    }
    :disabled {
      color: var(--zuv-muted);
      cursor: default;

      .leading {
        background: var(--zuv-muted);
      }
    }
  `,
  // Written as an attribute, the title would also show as the browser's tooltip.
  host: { '[attr.title]': 'null' },
})
export class ActionListItemComponent {
  readonly iconName = input.required<string>();
  readonly title = input.required<string>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly itemClicked = output<void>();
}
