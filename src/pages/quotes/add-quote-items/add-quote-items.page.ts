import { ChangeDetectionStrategy, Component, inject, input, signal, viewChild } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/page-stack';
import { emptyRow, typedQuantity } from '../quote-item-row';
import type { QuoteItemRow } from '../quote-item-row';
import { QuoteRequests } from '../quote-requests';

const ROWS_AT_FIRST = 5;

/** Adds items to a quote request by their numbers; closes with true once they are added. */
@Component({
  selector: 'page-add-quote-items',
  imports: [
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    NumberSelectorComponent,
    PageButtonComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './add-quote-items.page.html',
  styleUrl: './add-quote-items.page.scss',
})
export class AddQuoteItemsPage {
  declare readonly closesWith: true;
  readonly quoteRequestId = input.required<string>();
  /** How many items the request has already. */
  readonly itemCount = input.required<number>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(QuoteRequests);
  private readonly stack = injectPageStack<this['closesWith']>();
  private readonly numberSelector = viewChild.required(NumberSelectorComponent);

  /** The fields write into these rows as the user types. */
  protected readonly quoteItems = signal<QuoteItemRow[]>([]);
  protected readonly typedQuantity = typedQuantity;

  constructor() {
    this.addRows(ROWS_AT_FIRST);
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quote Request Add Items');
  }

  protected addAdditionalRows(): void {
    this.addRows(Number(this.numberSelector().totalProduct()) || 0);
  }

  private addRows(count: number): void {
    this.quoteItems.update((rows) => [...rows, ...Array.from({ length: count }, emptyRow)]);
  }

  protected removeRow(row: QuoteItemRow): void {
    this.quoteItems.update((rows) => rows.filter((other) => other !== row));
  }

  protected async addItems(): Promise<void> {
    this.quoteItems.update((rows) => rows.filter((row) => row.catalogNumber !== ''));
    const rows = this.quoteItems();
    try {
      const { success, lines } = await this.messages.whileLoading('Adding quote items…', () =>
        this.requests.addLinesToQuoteRequest(this.quoteRequestId(), rows, this.itemCount()),
      );
      if (success) {
        await this.stack.close(true);
        return;
      }
      if (rows.length) this.quoteItems.set(lines ?? []);
    } catch {
      await this.messages.alert({ message: 'The items could not be added. Please try again.' });
      return;
    }
    await this.messages.alert({
      message: rows.length
        ? 'One or more of the items are not valid. Please see highlighted fields.'
        : 'Please add one or more items.',
    });
  }
}
