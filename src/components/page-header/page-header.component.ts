/*
 * Shows up to three lines of text and an optional button, all taken from inputs. The small texts
 * above and below leave no element behind when empty, whereas the heading element stays even for
 * an empty text.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, input, output } from '@angular/core';

/** A page's title band, or with `isMidPageHeader` the title of a section inside it. */
@Component({
  selector: 'page-header',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="texts">
      @if (subheaderText()) {
        <span class="subheader">{{ subheaderText() }}</span>
      }
      @if (isMidPageHeader()) {
        <h2>{{ headerText() }}</h2>
      } @else {
        <h1>{{ headerText() }}</h1>
      }
      @if (secondaryText()) {
        <span class="secondary">{{ secondaryText() }}</span>
      }
    </div>
    @if (showButton()) {
      <button type="button" (click)="buttonClick.emit()">{{ buttonLabel() }}</button>
    }
  `,
  styleUrl: './page-header.component.scss',
  host: { '[class.mid-page]': 'isMidPageHeader()' },
})
export class PageHeaderComponent {
  readonly headerText = input('');
  readonly subheaderText = input('');
  readonly secondaryText = input('');
  /**
   * Chooses h2 over h1 and puts the mid-page class on the host for the stylesheet.
   */
  readonly isMidPageHeader = input(false, { transform: booleanAttribute });
  readonly showButton = input(false, { transform: booleanAttribute });
  /**
   * Has no effect until showButton is set.
   */
  readonly buttonLabel = input('');
  readonly buttonClick = output<void>();
}
