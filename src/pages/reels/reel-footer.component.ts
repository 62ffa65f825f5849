import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { PageButtonComponent } from '../../components/page-button/page-button.component';

/** The name of the reel that is edited, and what can be done with it as a whole. */
@Component({
  selector: 'reel-footer',
  imports: [IonFooter, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-footer>
      <div>
        <button type="button" class="name" (click)="rename.emit()">
          <strong>{{ name() }}</strong>
          <span class="primary-text">Edit Reel Name</span>
        </button>
        <button type="button" class="link" (click)="delete.emit()">Delete Reel</button>
        <page-button
          inline
          [label]="isKnown() ? 'Update My Order' : 'Add Reel to My Order'"
          (buttonClick)="save.emit()"
        />
      </div>
    </ion-footer>
  `,
  styles: `
    div {
      display: flex;
      align-items: center;
      gap: 16px;
      padding: 4px 16px;
      border-top: 1px solid var(--zuv-line);
      background: #fff;
    }
    .name {
      display: grid;
      flex: 1;
      min-width: 0;
      min-height: 48px;
      align-content: center;
      padding: 0;
      border: 0;
      background: none;
      font-size: 14px;
      text-align: left;
    }
    strong {
      overflow: hidden;
      font-size: 17px;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .link {
      color: var(--zuv-muted);
    }
    page-button {
      flex: none;
      max-width: none;
    }
  `,
})
export class ReelFooterComponent {
  readonly name = input.required<string>();
  readonly isKnown = input.required<boolean>();
  readonly rename = output<void>();
  readonly delete = output<void>();
  readonly save = output<void>();
}
