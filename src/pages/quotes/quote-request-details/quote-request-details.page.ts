/*
 * Loads one quote request by its id and shows its items, their notes and its general information.
 * The details resource is the centre: the template draws the request while it has a value, an
 * error with a retry when loading failed, and nothing below the header in between. The accordion
 * rows and both click handlers read the same resource and assume that it is loaded, which holds
 * because they are used only from the loaded branch of the template. Items open on a page of their
 * own, and the whole request can be added to a list.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, resource } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import { accordionItems } from '../../../models/accordion-item';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { quoteRequestDetail } from '../quote-request';
import type { QuoteRequestLineItem } from '../quote-request';
import { QuoteRequests } from '../quote-requests';

/** What has been asked of the branch in one request. */
@Component({
  selector: 'page-quote-request-details',
  imports: [
    AccordionListComponent,
    ActionListItemComponent,
    HeaderNavComponent,
    IonContent,
    IonIcon,
    LoadFailedComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      @if (details.hasValue()) {
        @let request = details.value();
        <page-header headerText="Quote {{ request.generatedRefId }}" secondaryText="({{ request.lineCount }} items)" />
        <page-header isMidPageHeader headerText="Quote Items" />
        @for (line of request.lineItems; track $index) {
          <button type="button" class="row" (click)="openQuoteItem(line)">
            <span class="text">
              <strong>{{ line.manufacturerCode }} {{ line.catalogNumber }}</strong>
              <span class="detail">Qty: {{ line.quantityOrdered }}</span>
            </span>
            <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
          </button>
          @if (line.notes) {
            <p class="note"><strong>NOTE:</strong> {{ line.notes }}</p>
          }
          @if (line.pbItemData) {
            <p class="note"><strong>NOTE:</strong> {{ line.pbItemData }}</p>
          }
        }
        <page-header isMidPageHeader headerText="Quote Details" />
        <accordion-list accordionTitle="QUOTE INFORMATION" [accordionItems]="quoteInformationItems()" />
        @if (canAddToList()) {
          <page-header isMidPageHeader headerText="More Options" />
          <action-list-item iconName="zuv-bookmark" title="Add All to My Lists" (itemClicked)="addAllToMyList()" />
        }
      } @else if (details.error()) {
        <load-failed
          message="The quote request could not be loaded."
          [failure]="details.error()"
          (tryAgain)="details.reload()"
        />
      }
    </ion-content>
  `,
  styleUrl: '../../../components/_note.scss',
})
export class QuoteRequestDetailsPage {
  readonly quoteRequestId = input.required<string | null>();

  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(QuoteRequests);
  private readonly stack = injectPageStack();

  protected readonly details = resource({
    // Turns null into an empty text. That is not undefined, the one value that would keep the
    // resource idle, so the loader runs in this case as well.
    params: () => this.quoteRequestId() ?? '',
    // Failures are not caught here, on purpose of the template: they must reach details.error()
    // for the retry block to show. Its button calls reload(), which runs this loader again with
    // the same id.
    loader: ({ params: id }) =>
      this.messages.whileLoading('Loading quote details…', async () =>
        quoteRequestDetail(await this.requests.getQuoteRequestDetail(id)),
      ),
  });
  /**
   * Needs both the permission to save carts and an active account with an id; without either, the
   * whole "More Options" section is left out. Being computed, it can follow a change of account
   * only as far as the general data is read from signals.
   */
  protected readonly canAddToList = computed(
    () => this.generalData.getPermissions().allowSaveCarts && !!this.generalData.getActiveAccount()?.Id,
  );
  protected readonly quoteInformationItems = computed(() => {
    // The assertion holds because computed values are lazy and the template reads this one only
    // inside the hasValue() branch. Reading it elsewhere, before loading has finished, would fail
    // on the next line.
    const request = this.details.value()!;
    const { firstName, lastName } = request.createdBy;
    // The keys are the visible labels, and their order here is the order in which the rows are
    // handed over.
    return accordionItems({
      'Account #': request.accountForDisplay,
      'Order Required by': request.requiredByDate,
      'Quote Expected by': request.quoteExpectedDate,
      'Job Name': request.jobName,
      'Placed By': `${firstName} ${lastName}`,
      'Cust. Name': request.requestForQuoteContactName,
      'Cust. Phone': request.customerPhone,
      'Cust. Fax': request.customerFax,
      'Cust. Email': request.customerEmail,
      Notes: request.notes,
    });
  });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quote Request Detail');
  }

  protected openQuoteItem(lineItem: QuoteRequestLineItem): void {
    // The item page requires a text for refId, so a request without a reference gets an empty one.
    // The line is passed on as an object, which spares that page a request of its own.
    void this.stack.open('QuoteRequestItemPage', { lineItem, refId: this.details.value()!.generatedRefId ?? '' });
  }

  protected addAllToMyList(): void {
    // The id of the whole request is handed over rather than its lines. The count is the request's
    // own lineCount, the same number that the page header shows, and not the length of lineItems.
    const params = { idToAdd: this.quoteRequestId()!, itemCount: this.details.value()!.lineCount };
    void this.stack.openModal('MyListAddPage', params);
  }
}
