import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { IonHeader, IonIcon, IonToolbar } from '@ionic/angular';
import { injectPageStack } from '../../services/page-stack';

/** The top of a page on which the user searches for one thing and chooses it; "Cancel" closes the page with nothing. */
@Component({
  selector: 'picker-search',
  imports: [IonHeader, IonIcon, IonToolbar],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-header>
      <h1 class="visually-hidden">Choose from {{ things() }}</h1>
      <ion-toolbar>
        <div class="search">
          <label>
            <ion-icon name="zuv-search" aria-hidden="true" />
            <input
              type="text"
              inputmode="search"
              enterkeyhint="search"
              autocomplete="off"
              placeholder="Search"
              [attr.aria-label]="'Search ' + things()"
              [value]="search()"
              (input)="search.set(field.value)"
              #field
            />
            <button type="button" aria-label="Clear search" (click)="search.set(''); field.focus()">
              <ion-icon name="zuv-clear" aria-hidden="true" />
            </button>
          </label>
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
