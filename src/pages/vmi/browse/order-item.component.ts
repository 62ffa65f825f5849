/*
 * Shows one product of the catalog with its quantity, note and adjustment, and reports edits
 * through lineChange without touching the order itself. What it displays comes back from
 * BrowsedLines through line(), so the parent has to apply an emitted change to those same lines
 * for the row to follow. The quantity is the exception: the number selector is given a first value
 * and keeps its own text from then on. Which fields and figures appear depends on the order's type
 * and on what the account hides.
 */
import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { AmountPipe } from '../../../components/amount.pipe';
import { LabelledValueComponent } from '../../../components/labelled-value/labelled-value.component';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { priceUnitText } from '../../../models/amount';
import { adjustmentNames, isQuantity } from '../../stock-work/work-records';
import type { AdjustmentType, VmiProduct } from '../../stock-work/work-records';
import type { OrderInProgress } from '../order-in-progress';
import { VmiProductComponent } from '../vmi-product.component';
import type { BrowsedLines, LineChange } from './browsed-lines';

/** A product of the catalog with what is ordered, moved or counted of it. */
@Component({
  selector: 'order-item',
  imports: [AmountPipe, LabelledValueComponent, NumberSelectorComponent, VmiProductComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let product = this.product();
    @let type = order().type;
    <vmi-product [product]="product" [displayBinLocation]="displayBinLocation()">
      <div class="fields">
        <div>
          <span class="label" aria-hidden="true">Quantity</span>
          <number-selector
            #selector
            noMinReset
            label="Quantity"
            minOrderQuantity="0"
            multiples="1"
            [vmiType]="type"
            [defaultQuantity]="firstQuantity()"
            (quantityChange)="lineChange.emit({ QtyOrdered: $event })"
          />
        </div>
        @if (type === 'replenishment' && product.Price) {
          <span class="price"
            ><strong>{{ product.Price | amount }}</strong> {{ unit() }}</span
          >
        }
      </div>
      @if (selector.isRefused()) {
        <p class="form-error" role="alert">The quantity is invalid.</p>
      }
      @if (type !== 'cyclecount') {
        <div class="fields">
          <label class="notes">
            <span class="label">Line Notes</span>
            <input
              #notes
              class="field-box"
              autocomplete="off"
              enterkeyhint="done"
              [placeholder]="hasQuantity() ? '' : 'Enter a quantity first'"
              [disabled]="!hasQuantity()"
              [value]="line()?.lineNotes ?? ''"
              (change)="lineChange.emit({ lineNotes: notes.value })"
              (keydown.enter)="notes.blur()"
            />
          </label>
          @if (type === 'scaninout') {
            <label>
              <span class="label">Adjustment</span>
              <select
                #adjustment
                class="field-box"
                [value]="line()?.AdjustmentType ?? 'ScanOut'"
                (change)="chooseAdjustment(adjustment.value)"
              >
                <option value="ScanIn">{{ adjustmentNames.ScanIn }}</option>
                <option value="ScanOut">{{ adjustmentNames.ScanOut }}</option>
              </select>
            </label>
          }
        </div>
      }
      <div class="labelled-values">
        @for (figure of figures(); track figure[0]) {
          <labelled-value [label]="figure[0] + ':'" [value]="figure[1]" />
        }
      </div>
    </vmi-product>
  `,
  styles: `
    :host {
      display: block;
    }
    .fields {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    number-selector {
      display: block;
    }
    .label {
      display: block;
      margin-bottom: 4px;
      font-size: 14px;
      font-weight: 600;
      line-height: 1.3;
    }
    .notes {
      display: flex;
      flex: 1;
      flex-wrap: wrap;
      align-items: baseline;
      gap: 0 8px;
    }
    .form-error {
      padding: 0;
    }
    .price {
      flex: 1;
      align-self: flex-end;
      margin-bottom: 6px;
      color: var(--zuv-muted);
      font-size: 13px;
      text-align: right;

      > strong {
        display: block;
        color: var(--zuv-text);
        font-size: 16px;
      }
    }
    /* Until there is a quantity, a note is only spoken of: beside its label, or below it where there is room anyway. */
    input:disabled {
      flex: 1;
      width: auto;
      min-height: 0;
      padding: 0;
      border: 0;
      background: none;
      font-size: 13px;
    }
    .notes:not(:last-child) > input {
      flex-basis: 100%;
    }
    @container app (width < 36lh) {
      label {
        flex: 1 0 100%;
      }
    }
  `,
})
export class OrderItemComponent {
  readonly product = input.required<VmiProduct>();
  readonly order = input.required<OrderInProgress>();
  /**
   * The lines of the whole order, from which the row picks its own by product.
   */
  readonly lines = input.required<BrowsedLines>();
  /**
   * The transform lets the bare attribute, without a value, count as true.
   */
  readonly displayBinLocation = input(false, { transform: booleanAttribute });
  /**
   * Each event carries just the property that was edited; BrowsedLines.change() merges it with the
   * rest of the line.
   */
  readonly lineChange = output<LineChange>();

  /**
   * A required view query throws when read before the view exists, so isQuantityWrong can be asked
   * only once the row has been rendered.
   */
  private readonly selector = viewChild.required(NumberSelectorComponent);
  /** What was typed is no quantity: the product is not in the order, though the user may think so. */
  readonly isQuantityWrong = computed(() => this.selector().isUnreadable());

  /**
   * A template reaches members of its class but not imports, so the names are passed on here.
   */
  protected readonly adjustmentNames = adjustmentNames;
  /**
   * Undefined as long as nothing is chosen of the product, which is why its readers use `?.` or
   * check hasQuantity() first.
   */
  protected readonly line = computed(() => this.lines().lineOf(this.product()));
  /**
   * Having a line is not enough: choosing ScanIn first makes one with quantity 0. That is no
   * quantity for an adjustment, so the note stays disabled until one is entered.
   */
  protected readonly hasQuantity = computed(() => isQuantity(this.order().type, this.line()?.QtyOrdered));
  /** From then on the selector knows better: an emptied field is not a 0. */
  protected readonly firstQuantity = computed(() => {
    // A count starts empty because 0 would already be a result; the other types start at 0.
    const none = this.order().type === 'cyclecount' ? '' : 0;
    // product() is read here just to be tracked, so that a row given another product starts from
    // that one's quantity. The line is read untracked: when the user types 5, the line becomes 5
    // but this value stays as it was, and the selector is not overwritten while typing.
    return this.product() && untracked(() => (this.hasQuantity() ? this.line()!.QtyOrdered : none));
  });
  protected readonly unit = computed(() => priceUnitText(this.product().PriceUOM));
  protected readonly figures = computed(() => {
    // This QtyOrdered is the product's own figure, not the quantity the user enters, which is in
    // line().
    const { MinimumQty, MaximumQty, QtyOrdered, QtyAvailable } = this.product();
    // Without an account nothing is hidden.
    const { HideMinMaxQty, HideQtyOrdered, HideQtyAvailable } = this.order().vmiAccount ?? {};
    // With both of these hidden no figures are shown, not even the quantity ordered in a count.
    if (HideMinMaxQty && HideQtyAvailable) return [];
    // Spreading `false` adds nothing, so a hidden figure leaves no entry. The entries keep the
    // order written here: a count with HideMinMaxQty alone gives "Qty Ordered" and then "Avail".
    // The names are unique, which lets the template track by them.
    return Object.entries({
      ...(!HideMinMaxQty && { 'Min Qty': MinimumQty, 'Max Qty': MaximumQty }),
      ...(!HideQtyOrdered && this.order().type === 'cyclecount' && { 'Qty Ordered': QtyOrdered }),
      ...(!HideQtyAvailable && { Avail: QtyAvailable }),
    });
  });

  protected chooseAdjustment(type: string): void {
    // The cast holds because the select offers just ScanIn and ScanOut. Without a quantity,
    // BrowsedLines keeps a line for ScanIn but drops it for ScanOut, so the select then shows its
    // default, ScanOut.
    this.lineChange.emit({ AdjustmentType: type as AdjustmentType });
  }
}
