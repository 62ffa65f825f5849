import { ChangeDetectionStrategy, Component, inject, input, model } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { Messages } from '../../services/messages';

/** A large area that takes a file from the device and shows its name. */
@Component({
  selector: 'file-field',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <label [class.chosen]="file()">
      <input #chooser type="file" class="for-screen-reader" (change)="fileChange(chooser)" />
      <ion-icon [name]="file() ? 'zuv-check' : 'zuv-document'" aria-hidden="true" />
      <span>{{ file()?.name ?? 'Choose a file' }}</span>
    </label>
  `,
  styleUrl: './file-field.component.scss',
})
export class FileFieldComponent {
  /** A file must be smaller than that. */
  readonly megabytes = input.required<number>();
  readonly file = model<File>();

  private readonly messages = inject(Messages);

  protected async fileChange(chooser: HTMLInputElement): Promise<void> {
    const file = chooser.files?.[0];
    chooser.value = ''; // so that the same file can be chosen again
    if (!file) return;
    if (file.size < this.megabytes() * 2 ** 20) this.file.set(file);
    else await this.messages.alert({ subHeader: `Please keep upload file size less than ${this.megabytes()} MB.` });
  }
}
