import { ChangeDetectionStrategy, Component, DestroyRef, inject, input, output } from '@angular/core';
import { IonHeader, IonIcon, IonToolbar } from '@ionic/angular';
import { DeviceUtil } from '../../services/device-util';
import { Theme } from '../../services/device/theme';

/** The title band of a filter page, between a text button and an icon button. */
@Component({
  selector: 'three-column-header',
  imports: [IonHeader, IonIcon, IonToolbar],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-header>
      <ion-toolbar>
        <div class="columns">
          <button type="button" (click)="leftButtonClick.emit()">{{ leftButtonText() }}</button>
          <h1>{{ headerText() }}</h1>
          <button type="button" class="right" [attr.aria-label]="rightButtonLabel()" (click)="rightButtonClick.emit()">
            <ion-icon [name]="rightIconName()" aria-hidden="true" />
          </button>
        </div>
      </ion-toolbar>
    </ion-header>
  `,
  styleUrl: './three-column-header.component.scss',
})
export class ThreeColumnHeaderComponent {
  readonly leftButtonText = input('');
  readonly headerText = input('');
  readonly rightIconName = input('zuv-close');
  /** What the icon says to a screen reader. */
  readonly rightButtonLabel = input('Close');
  readonly leftButtonClick = output<void>();
  readonly rightButtonClick = output<void>();

  constructor() {
    if (inject(DeviceUtil).isTablet()) return; // it stands in a window, away from the clock
    const theme = inject(Theme);
    theme.lightenStatusBar();
    inject(DestroyRef).onDestroy(() => theme.resetStatusBarColor());
  }
}
