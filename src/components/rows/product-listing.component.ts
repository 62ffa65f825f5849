/*
 * Makes a whole product row one button that emits whatever record the parent attached. The main
 * text is rendered as HTML, the two others as plain text, and line breaks and repeated spaces in
 * them are kept.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';

/** A row with up to three lines on a product. A tap reports the record that the row stands for. */
@Component({
  selector: 'product-listing',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" class="row" (click)="itemClick.emit(clickEventData())">
      <span class="text">
        <strong [class.primary-text]="clickEventData()" [innerHTML]="primaryText()"></strong>
        @if (tertiaryText()) {
          <span>{{ tertiaryText() }}</span>
        }
        @if (secondaryText()) {
          <span class="secondary">{{ secondaryText() }}</span>
        }
      </span>
      @if (rightIconName(); as icon) {
        <ion-icon
          class="right"
          [class.circled]="iconInCircle()"
          [name]="icon"
          [attr.aria-label]="rightIconLabel()"
          [attr.aria-hidden]="!rightIconLabel()"
        />
      }
      <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    .text > * {
      display: block;
      line-height: 1.4;
      white-space: pre-wrap;
    }
    strong {
      font-weight: 600;
    }
    .text > span {
      font-size: 14px;
    }
    .secondary {
      color: var(--zuv-muted);
    }
    .right {
      flex: none;
      color: var(--zuv-muted);
      font-size: 20px;
    }
    .circled {
      padding: 5px;
      border: 1px solid var(--zuv-line);
      border-radius: 50%;
      font-size: 16px;
    }
  `,
})
export class ProductListingComponent<Item> {
  /** May hold markup. */
  readonly primaryText = input<string>();
  /**
   * Stands last and muted, below tertiaryText.
   */
  readonly secondaryText = input<string>();
  readonly tertiaryText = input<string>();
  /**
   * Without a name there is no icon, and the label and the circle have no effect.
   */
  readonly rightIconName = input<string>();
  /** What the icon says to a screen reader. */
  readonly rightIconLabel = input<string>();
  readonly iconInCircle = input(false, { transform: booleanAttribute });
  /**
   * Serves twice: it is what a tap emits, and its presence gives the main text the primary-text
   * class. Without it the row can still be tapped.
   */
  readonly clickEventData = input<Item>();
  /**
   * Emits undefined for a row that has no clickEventData.
   */
  readonly itemClick = output<Item | undefined>();
}
