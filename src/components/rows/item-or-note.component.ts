/*
 * Turns one line into either a plain note or a tappable product row, and hands a tapped line back
 * to the parent in the parent's own type.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { ProductListingComponent } from './product-listing.component';

/** What the row reads of a line. */
export interface ListedLine {
  /**
   * When set, only lineNotes is shown, and the line can't be tapped.
   */
  isNote?: boolean;
  lineNotes?: string;
  description?: string;
  designation?: string;
  manufacturerCode?: string;
  catalogNumber?: string;
  /**
   * Only the length matters: an empty or absent list shows no attachment icon.
   */
  allDocuments?: readonly unknown[];
}

/** One line of many: an item, whose row can be tapped, or a note between them. */
@Component({
  selector: 'item-or-note',
  imports: [ProductListingComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let line = this.line();
    @if (line.isNote) {
      <p class="note"><strong>NOTE:</strong> {{ line.lineNotes }}</p>
    } @else {
      <product-listing
        [primaryText]="line.description"
        [secondaryText]="code()"
        [tertiaryText]="line.designation"
        [rightIconName]="line.allDocuments?.length ? 'zuv-attachments' : undefined"
        rightIconLabel="Has documents"
        iconInCircle
        [clickEventData]="line"
        (itemClick)="itemClick.emit(line)"
      />
    }
  `,
  styleUrl: '../_note.scss',
  host: { style: 'display: block' },
})
export class ItemOrNoteComponent<Line extends ListedLine> {
  readonly line = input.required<Line>();
  readonly itemClick = output<Line>();

  protected code(): string {
    const { manufacturerCode, catalogNumber } = this.line();
    // Drops an empty part together with its gap: "AB" and "12" give "AB  12", while "12" alone
    // gives "12". The row's pre-wrap style keeps both spaces visible.
    return [manufacturerCode, catalogNumber].filter(Boolean).join('  ');
  }
}
