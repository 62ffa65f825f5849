import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { IonHeader, IonToolbar } from '@ionic/angular';
import { injectPageStack } from '../../services/page-stack';
import { SearchFieldComponent } from '../search-field/search-field.component';

/** The top of a page on which the user searches for one thing and chooses it; "Cancel" closes the page with nothing. */
@Component({
  selector: 'picker-search',
  imports: [IonHeader, IonToolbar, SearchFieldComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-header>
      <h1 class="for-screen-reader">Choose from {{ things() }}</h1>
      <ion-toolbar>
        <div class="search">
          <search-field [label]="'Search ' + things()" [(value)]="search" />
          <button type="button" class="link" (click)="stack.close()">Cancel</button>
        </div>
      </ion-toolbar>
    </ion-header>
  `,
  styleUrl: './picker-search.component.scss',
})
export class PickerSearchComponent {
  /** What is searched, such as "accounts". */
  readonly things = input.required<string>();
  readonly search = model('');
  protected readonly stack = injectPageStack();
}
