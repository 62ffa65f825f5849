import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { Modals } from '../../services/navigation/modals';

/** Stands `beside` a field, whose label it takes, and scans a code into its control or gives it to the page. */
@Component({
  selector: 'button[scans]',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<ion-icon name="zuv-barcode" aria-hidden="true" />',
  host: { type: 'button', '[attr.aria-label]': '"Scan " + scans()', '(click)': 'scan()' },
})
export class ScanButtonComponent {
  readonly scans = input.required<string>();
  readonly into = input<AbstractControl>();
  readonly scanned = output<string>();

  private readonly modals = inject(Modals);

  protected async scan(): Promise<void> {
    const code = (await this.modals.open('ScannerBackdropPage'))?.trim();
    if (!code) return;
    this.into()?.markAsDirty();
    this.into()?.setValue(code);
    this.scanned.emit(code);
  }
}
