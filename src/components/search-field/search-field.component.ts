import { ChangeDetectionStrategy, Component, ElementRef, input, model, output, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular';

/** Takes the text by which a list on the page is searched. */
@Component({
  selector: 'search-field',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <label>
      <ion-icon name="zuv-search" aria-hidden="true" />
      <input
        #field
        type="text"
        inputmode="search"
        enterkeyhint="search"
        autocomplete="off"
        autocorrect="off"
        spellcheck="false"
        [placeholder]="placeholder()"
        [attr.aria-label]="label() || placeholder()"
        [value]="value()"
        (input)="value.set(field.value)"
        (keydown.enter)="field.blur()"
        (focus)="focused.emit()"
      />
      @if (value()) {
        <button type="button" aria-label="Clear search" (click)="clear()">
          <ion-icon name="zuv-clear" aria-hidden="true" />
        </button>
      }
    </label>
  `,
  styleUrl: './search-field.component.scss',
  // Written as an attribute, it would be there twice.
  host: { '[attr.placeholder]': 'null' },
})
export class SearchFieldComponent {
  readonly placeholder = input('Search');
  /** What a screen reader says instead of the placeholder. */
  readonly label = input('');
  readonly value = model('');
  readonly focused = output<void>();

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  blur(): void {
    this.field().nativeElement.blur();
  }

  clear(): void {
    this.value.set('');
    this.field().nativeElement.focus();
  }
}
