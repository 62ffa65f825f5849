/*
 * Shows one repair request that has no quote yet, read by the id with which the page was opened.
 * `ngOnInit` starts a single load that fills two signals in turn, first the request and then its
 * picture. Until the request is there, the template shows just the navigation header; afterwards
 * the rows of the accordion are computed from the same signal.
 */
import { ChangeDetectionStrategy, Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { accordionItems } from '../../../models/accordion-item';
import { EventBus } from '../../../services/events';
import { injectDetailLoader } from '../../../services/navigation/detail-loader';
import { injectRepairPicture } from '../repair-picture';
import { RepairProductComponent } from '../repair-product.component';
import type { RepairRequest } from '../repair-records';
import { RepairRequests } from '../repair-requests';

/** A request that waits for its quote. */
@Component({
  selector: 'page-repair-warranty-pending-quote-detail',
  imports: [AccordionListComponent, HeaderNavComponent, IonContent, PageHeaderComponent, RepairProductComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      @if (request(); as request) {
        <page-header headerText="Pending Quote {{ request.generatedRefId }}" />
        <div class="row">
          <repair-product
            [picture]="picture()"
            [catalogNumber]="request.item?.catalogNumber"
            [serialNumber]="request.serialNumber"
            [manufacturerCode]="request.manufacturerCode"
          />
        </div>
        <page-header isMidPageHeader headerText="Quote Details" />
        <accordion-list accordionTitle="QUOTE INFORMATION" [accordionItems]="information()" />
      }
    </ion-content>
  `,
})
export class RepairWarrantyPendingQuoteDetailPage implements OnInit {
  /** The id of the request. */
  readonly quoteId = input.required<string>();

  private readonly events = inject(EventBus);
  private readonly findPicture = injectRepairPicture();
  private readonly loadOrLeave = injectDetailLoader();
  private readonly requests = inject(RepairRequests);

  protected readonly request = signal<RepairRequest | undefined>(undefined);
  protected readonly picture = signal<string | undefined>(undefined);
  protected readonly information = computed(() => {
    const request = this.request()!;
    return accordionItems({
      'Account #': request.accountForDisplay,
      'Order Required by': request.requiredByDate,
      'Quote Expected by': request.quoteExpectedDate,
      Status: 'Pending',
      'Job Name': request.jobName,
      'Placed By': `${request.createdBy.firstName} ${request.createdBy.lastName}`,
      'Cust. Name': request.requestForQuoteContactName,
      'Cust. Phone': request.customerPhone,
      'Cust. Fax': request.customerFax,
      'Cust. Email': request.customerEmail,
      Notes: request.additionalNotes,
    });
  });

  /**
   * Loading starts here and not in a constructor, because Angular throws when a required input
   * such as `quoteId` is read before it has been set.
   */
  ngOnInit(): void {
    void this.load();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Repair Warranty Pending Quote Detail');
  }

  private async load(): Promise<void> {
    // Passed on as a function, so the request starts when `loadOrLeave` calls it, not before.
    const load = () => this.requests.getPendingRepairQuoteDetail(this.quoteId());
    const request = await this.loadOrLeave('Loading quote…', 'There was an error loading the quote.', load);
    // Without a result both signals stay undefined, and the template goes on showing the header
    // alone.
    if (!request) return;
    this.request.set(request);
    // Comes after the request is set, so the details can be shown while the picture is still being
    // looked for.
    this.picture.set(await this.findPicture(request));
  }
}
