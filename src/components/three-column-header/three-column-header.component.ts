import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  afterNextRender,
  inject,
  input,
  output,
} from '@angular/core';
import { IonHeader, IonIcon, IonToolbar } from '@ionic/angular';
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
    const theme = inject(Theme);
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => {
      const modal = host.closest('ion-modal');
      if (modal && getComputedStyle(modal).getPropertyValue('--width').trim() !== '100%') return; // a window, away from the clock
      theme.lightenStatusBar();
    });
    inject(DestroyRef).onDestroy(() => theme.resetStatusBarColor());
  }
}
