/*
 * Lets the user type catalogue numbers and quantities into rows and sends them to a quote request.
 * The quoteItems signal holds the rows from typing to reply: addItems drops the blank ones, stops
 * at unreadable quantities and sends the rest. The reply then decides: the page closes with true,
 * shows the returned lines to be corrected, or keeps what an earlier try had not added. After a
 * failed request the rows stay, so the user can try again.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal, viewChild } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { injectProblemAlert } from '../../../components/checked-form/problem-alert';
import { CodeInputDirective } from '../../../components/code-input.directive';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { SelectsTextDirective } from '../../../components/selects-text.directive';
import { ItemQuantityUtil } from '../../../models/item-quantity-util';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { emptyRow } from '../quote-item-row';
import type { QuoteItemRow } from '../quote-item-row';
import { QuoteRequests } from '../quote-requests';

/**
 * How many empty rows the page starts with; the user can add more.
 */
const ROWS_AT_FIRST = 5;

/** Adds items to a quote request by their numbers; closes with true once they are added. */
@Component({
  selector: 'page-add-quote-items',
  imports: [
    CodeInputDirective,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    NumberSelectorComponent,
    PageButtonComponent,
    PageHeaderComponent,
    SelectsTextDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './add-quote-items.page.html',
  styleUrl: './add-quote-items.page.scss',
})
export class AddQuoteItemsPage {
  /**
   * Exists for the type checker only: declare creates no field at run time. The type is passed to
   * injectPageStack, so that close accepts nothing but true.
   */
  declare readonly closesWith: true;
  readonly quoteRequestId = input.required<string>();

  private readonly alertProblem = injectProblemAlert();
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(QuoteRequests);
  private readonly stack = injectPageStack<this['closesWith']>();
  private readonly numberSelector = viewChild.required(NumberSelectorComponent);

  /** The fields write into these rows as the user types. */
  protected readonly quoteItems = signal<QuoteItemRow[]>([]);
  /** What is no whole number stays as it was typed, to be mended. */
  protected readonly readQuantity = (typed: string) => (typed.trim() ? (ItemQuantityUtil.read(typed) ?? NaN) : 0);
  /**
   * NaN marks a quantity that readQuantity could not read, whereas a blank one is 0 and passes.
   * NaN is not equal to itself, so a comparison with === would never find it.
   */
  protected readonly isUnreadable = ({ quantity }: QuoteItemRow) => Number.isNaN(quantity);

  constructor() {
    // Only a catalogue number counts as something to lose; a row with just a quantity does not.
    askBeforeLosing(() => this.quoteItems().some(({ catalogNumber }) => catalogNumber));
    this.addRows(ROWS_AT_FIRST);
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quote Request Add Items');
  }

  protected async addAdditionalRows(): Promise<void> {
    // Text that is no number becomes NaN and leads to the alert.
    const count = Number(this.numberSelector().totalProduct());
    if (Number.isNaN(count)) await this.messages.alert({ message: 'The number of rows must be a whole number.' });
    else this.addRows(count);
  }

  private addRows(count: number): void {
    // Calls emptyRow once per new row and puts the results behind the existing rows, whose objects
    // stay the same, so what was typed in them is kept.
    this.quoteItems.update((rows) => [...rows, ...Array.from({ length: count }, emptyRow)]);
  }

  protected removeRow(row: QuoteItemRow): void {
    // Compares the objects and not their contents, so removing one of several blank rows leaves
    // the others.
    this.quoteItems.update((rows) => rows.filter((other) => other !== row));
  }

  /**
   * Sends the rows and acts on the reply. The steps depend on their order: blank rows go first, so
   * that a bad quantity without a catalogue number does not stop the user, and the quantities are
   * checked before anything is sent.
   */
  protected async addItems(): Promise<void> {
    this.quoteItems.update((rows) => rows.filter((row) => row.catalogNumber !== ''));
    // May be empty by now. It is sent even so, and the request for one or more items appears only
    // if the reply is no success.
    const rows = this.quoteItems();
    if (rows.some(this.isUnreadable)) {
      await this.alertProblem({ message: ItemQuantityUtil.NOT_WHOLE });
      return;
    }
    let reply;
    try {
      reply = await this.messages.whileLoading('Adding quote items…', () =>
        this.requests.addLinesToQuoteRequest(this.quoteRequestId(), rows),
      );
    } catch (error) {
      // Uses the text that failureText finds for the error, with the given sentence to fall back
      // on. The return keeps the code below from running without a reply.
      const message = failureText(error, 'The items could not be added. Please try again.');
      await this.messages.alert({ message });
      return;
    }
    if (reply.success) await this.leaveWhatIsAdded(rows, reply.added);
    else if (!rows.length) await this.messages.alert({ message: 'Please add one or more items.' });
    else {
      // The lines of the reply replace the rows, so that the fields show what has to be corrected.
      this.quoteItems.set(reply.lines);
      const message = 'One or more of the items are not valid. Please see highlighted fields.';
      await this.messages.alert({ message });
    }
  }

  /** What was typed after a try that has worked without an answer is still to be added. */
  private async leaveWhatIsAdded(rows: readonly QuoteItemRow[], added: readonly QuoteItemRow[]): Promise<void> {
    // Rows are compared by their JSON text, since the added ones need not be the same objects. If
    // the earlier try added 2 × A1 and the row now says 3 × A1, the texts differ and the row
    // counts as not added.
    const texts = added.map((row) => JSON.stringify(row));
    const rest = rows.filter((row) => !texts.includes(JSON.stringify(row)));
    if (!rest.length) {
      // Nothing is left to add, so the page closes and tells its opener that items were added.
      await this.stack.close(true);
      return;
    }
    // Only the rest stays in the form, so the next try does not send the added rows again.
    this.quoteItems.set(rest);
    const list = added.map((row) => `${row.quantity} × ${row.catalogNumber}`).join('\n');
    const message = `Your earlier try has worked after all. These items are in your request:\n${list}\n\nWhat you see here is not added yet.`;
    await this.messages.alert({ message });
  }
}
