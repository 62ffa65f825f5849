/*
 * Lists account statements that are fetched page by page through BillingRequests and mapped by
 * statementItem. A FilteredList holds the rows and the filter in force. The constructor ties the
 * list to its tab and starts it, but gives the tab its own way to begin again. The filter modal
 * receives the current filter and its answer is applied to the list, while opening a statement
 * goes to PdfService and not to another page.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { FilteredList, beginWithTab } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { TabOption } from '../../../models/tab-option';
import { PdfService } from '../../../services/device/pdf.service';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import type { StatementListFilter } from '../billing-filters';
import { BillingRequests } from '../billing-requests';
import { statementItem } from '../statement';
import type { StatementItem } from '../statement';

/**
 * Serves two purposes: with the default account added it is the first filter, and as it stands it
 * is what choosing the tab again applies, which is why it must not contain an account.
 */
const none: StatementListFilter = { sortDir: 'DESC', sortBy: 'Year__c' };

/** Each account's statements by month, which open as documents. */
@Component({
  selector: 'page-statements-list',
  imports: [IonIcon, ListPageComponent, ListRowDirective, LongListComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './statements-list.page.html',
  styles: `
    .name {
      display: block;
    }
    /* In the largest text nothing would be left of it. */
    @container app (width >= 28lh) {
      .name {
        overflow: hidden;
        white-space: nowrap;
        text-overflow: ellipsis;
      }
    }
  `,
})
export class StatementsListPage {
  private readonly documents = inject(PdfService);
  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(BillingRequests);
  private readonly stack = injectPageStack();

  /**
   * The default account is asked for only when first is called, and is put into a copy of none.
   */
  protected readonly statements = new FilteredList(
    async ({ page }, filter: StatementListFilter) =>
      (await this.requests.getStatements(page, filter)).map(statementItem),
    { none, first: async () => ({ ...none, account: await this.generalData.getDefaultAccount() }) },
    (statement) => statement.id,
  );

  constructor() {
    // Choosing the tab again shows all accounts, unlike in other lists, which go back to the default account.
    const { isLoading } = this.statements;
    beginWithTab(TabOption.Statements, { isLoading, begin: () => this.statements.start(none) });
    // The first showing uses the list's own begin, and so starts with the default account.
    void this.statements.begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Statements');
  }

  protected async openFilterModal(): Promise<void> {
    const currentFilter = this.statements.filter();
    await this.statements.apply(await this.stack.openModal('StatementsFilterPage', { currentFilter }));
  }

  protected openStatement({ id }: StatementItem): void {
    // The id is all that is handed over; fetching and showing the document is up to PdfService.
    this.documents.openStatement(id);
  }
}
