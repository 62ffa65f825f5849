import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { DeviceUtil } from '../services/device-util';
import { HeaderWarningComponent } from './header-warning/header-warning.component';

/** Stands in the header of a page that goes on working without a connection. */
@Component({
  selector: 'browsing-offline',
  imports: [HeaderWarningComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-warning warningMessage="Browsing offline. We’ll reconnect when available." [display]="!device.isOnline()" />
  `,
})
export class BrowsingOfflineComponent {
  protected readonly device = inject(DeviceUtil);
}
