/*
 * Draws one row for each button it is given and runs the button's `destination` when its row is
 * clicked. While the device is offline, rows that need a connection are disabled and say so, and a
 * hint stands above them all.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { DeviceUtil } from '../../services/device-util';
import { ActionListItemComponent } from '../rows/action-list-item.component';

export interface MenuButtonConfig {
  label: string;
  icon: string;
  description?: string;
  /**
   * Left out, it counts as false: the button needs a connection.
   */
  isOfflineEnabled?: boolean;
  /**
   * Nothing here waits for what it returns or handles its failure.
   */
  destination: () => unknown;
}

/** Ways on, of which some need a connection. */
@Component({
  selector: 'vmi-menu',
  imports: [ActionListItemComponent, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (isLimited()) {
      <p class="hint">Some options are not available while offline.</p>
    }
    @for (button of buttons(); track $index) {
      @let isAvailable = device.isOnline() || button.isOfflineEnabled;
      <action-list-item
        [iconName]="button.icon"
        [title]="button.label"
        [disabled]="!isAvailable"
        (itemClicked)="button.destination()"
      >
        @if (button.description) {
          <span class="detail">{{ button.description }}</span>
        }
        @if (!isAvailable) {
          <span class="detail"><ion-icon name="zuv-offline" aria-hidden="true" /> Not available while offline.</span>
        }
      </action-list-item>
    }
  `,
  styles: `
    .hint {
      margin: 0;
      padding: 12px 16px;
      border-bottom: 1px solid var(--zuv-line);
      color: var(--zuv-muted);
    }
    ion-icon {
      vertical-align: -2px;
    }
  `,
})
export class MenuComponent {
  readonly buttons = input.required<readonly MenuButtonConfig[]>();

  protected readonly device = inject(DeviceUtil);
  /**
   * True only if at least one button is really disabled. Offline with no buttons, or with all of
   * them enabled for offline use, no hint appears.
   */
  protected readonly isLimited = computed(
    () => !this.device.isOnline() && this.buttons().some(({ isOfflineEnabled }) => !isOfflineEnabled),
  );
}
