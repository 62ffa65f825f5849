/*
 * Draws a section's title as a button and tells the parent whenever a tap opens or closes it. The
 * open state lives here and starts from an input; the parent keeps its own state in step through
 * the output and decides what to show or hide.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, input, linkedSignal, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';

/**
 * The title row that opens and closes a section. Its content stands at the end of the row; the page draws the section.
 */
@Component({
  selector: 'accordion-header',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <h2>
      <button type="button" [attr.aria-expanded]="expanded()" (click)="toggleSection()">
        <ion-icon name="zuv-arrow-down" aria-hidden="true" />
        <span class="title" [class.capitals]="!asWritten()">{{ accordionTitle() }}</span>
        <ng-content />
      </button>
    </h2>
  `,
  styles: `
    :host {
      display: block;
    }
    /* Hides one of the two lines where sections meet. */
    h2 {
      margin: -1px 0 0;
      font-size: 14px;
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
      min-height: 48px;
      padding: 8px 16px;
      border: solid var(--zuv-line);
      border-width: 1px 0;
      background: var(--zuv-band);
      font-weight: 700;
      letter-spacing: 0.02em;
      text-align: left;
    }
    .title {
      flex: 1;
    }
    .capitals {
      text-transform: uppercase;
    }
    ion-icon {
      flex: none;
      color: var(--zuv-theme);
      font-size: 18px;
      transition: transform 0.5s;
    }
    [aria-expanded='true'] ion-icon {
      transform: rotate(-180deg);
    }
    @media (prefers-reduced-motion: reduce) {
      ion-icon {
        transition: none;
      }
    }
  `,
})
export class AccordionHeaderComponent {
  readonly accordionTitle = input<string>();
  /** For a title that somebody has given, which capitals would change. */
  readonly asWritten = input(false, { transform: booleanAttribute });
  readonly defaultExpanded = input(true);
  /**
   * Emits the new state after a tap only. The starting state and later changes of
   * `defaultExpanded` are not announced, so a parent has to read those from the value it passes
   * in.
   */
  readonly expandStateChange = output<boolean>();

  /**
   * Writable, yet reset whenever the input's value changes. With true, a tap makes it false, and
   * it stays false until the input itself changes, for example to false and back to true, which
   * opens the section again.
   */
  protected readonly expanded = linkedSignal(() => this.defaultExpanded());

  protected toggleSection(): void {
    this.expanded.update((expanded) => !expanded);
    // Reads the signal after the update, so the parent gets the state that now holds: closing an
    // open section emits false.
    this.expandStateChange.emit(this.expanded());
  }
}
