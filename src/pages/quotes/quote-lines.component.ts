/*
 * Draws the lines of a quote in the order given: notes as plain paragraphs, items as buttons that
 * hand their line back to the parent. It neither loads nor opens anything itself.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { AmountPipe } from '../../components/amount.pipe';
import type { QuoteLineItem } from './quote';

/** The items of a quote or of one of its lots, with the notes between them. */
@Component({
  selector: 'quote-lines',
  imports: [AmountPipe, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (line of lines(); track $index) {
      @if (line.isNote) {
        <p class="note"><strong>NOTE:</strong> {{ line.description }}</p>
      } @else {
        <button type="button" class="row" (click)="chosen.emit(line)">
          <span class="text">
            <strong>{{ line.manufacturerCode }} {{ line.catalogNumber || line.description }}</strong>
            <span class="detail">Qty: {{ line.quantityOrdered }}</span>
          </span>
          <span class="end">{{ line.extPrice | amount }}</span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      }
    }
  `,
  styleUrl: '../../components/_note.scss',
})
export class QuoteLinesComponent {
  /**
   * Rows are tracked by position, so lines that are equal or have no id can stand side by side.
   */
  readonly lines = input.required<readonly QuoteLineItem[]>();
  /**
   * Emits the very line object that was passed in, and never a note, because notes have no button.
   */
  readonly chosen = output<QuoteLineItem>();
}
