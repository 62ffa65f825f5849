/*
 * Shows one line of a job with its quantities and leads to its documents, specification sheet and
 * sales orders. Job and line both come in as inputs from the page before, so nothing is loaded
 * here. The rows of the information block are computed from the line; the job serves to find the
 * related documents.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import type { AccordionItem } from '../../../models/accordion-item';
import { StringUtil } from '../../../models/string-util';
import { PdfService } from '../../../services/device/pdf.service';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { getOrderNumberDisplay, padOrderNumber } from '../job';
import type { Job, JobLineItem } from '../job';

/** One item of a job: how much of it is where, and the orders and shipments that carried it. */
@Component({
  selector: 'page-job-item-detail',
  imports: [
    AccordionListComponent,
    ActionListItemComponent,
    DatePipe,
    HeaderNavComponent,
    IonContent,
    IonIcon,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './job-item-detail.page.html',
})
export class JobItemDetailPage {
  readonly jobDetail = input.required<Job>();
  readonly jobItem = input.required<JobLineItem>();

  private readonly events = injectEvents();
  private readonly pdf = inject(PdfService);
  private readonly stack = injectPageStack();

  /**
   * A template reaches just the members of its component, hence a field for the helper, and for
   * the one below. Called this way they do not have their own class as "this", so they must not
   * rely on it.
   */
  protected readonly valueOr = StringUtil.formatValueDisplay;
  protected readonly padOrderNumber = padOrderNumber;
  /**
   * A quantity of 0 is shown like a missing one, as an empty value: 12 ordered and 0 invoiced give
   * 12 and an empty text. The description alone is marked as markup; the other values go in
   * without a type. The tooltips tell the four quantities apart.
   */
  protected readonly itemInformationItems = computed((): AccordionItem[] => {
    const item = this.jobItem();
    return [
      { key: 'Catalog #', value: item.catalogNumber },
      { key: 'Manufacturer', value: item.manufacturerCode },
      { key: 'Designation', value: item.designation },
      { key: 'Description', value: item.description, type: 'markup' },
      { key: 'Material Status', value: item.jobMaterialStatus },
      { key: 'Job Order Quantity', value: item.quantityOrdered || '', tooltipText: 'Initial Qty Requested' },
      { key: 'Invoiced Quantity', value: item.invoiceQuantity || '', tooltipText: 'Qty Ordered & Invoiced' },
      { key: 'Balanced Quantity', value: item.balancedQuantity || '', tooltipText: 'Qty Available for Release' },
      {
        key: 'Customer Inventory Qty',
        value: item.customerInventoryQuantity || '',
        tooltipText: 'Your Inventory in our Warehouse',
      },
      { key: 'Order #', value: getOrderNumberDisplay(item) },
    ];
  });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Job Item Detail');
  }

  protected goToRelatedDocuments(): void {
    // The line id narrows the list to this item's documents. No job number goes with it, so the
    // list's title there is plain "Docs".
    void this.stack.open('DocumentListPage', { jobId: this.jobDetail().id, jobLineId: this.jobItem().id });
  }

  protected openDocument(specificationUrl: string): void {
    this.pdf.openSpecSheet(specificationUrl);
  }

  protected viewRelatedSalesOrder(id: string | undefined): void {
    // Nothing but the id is known of the order here, so it is handed over as an object with that
    // single member. Without an id nothing opens.
    if (id) void this.stack.open('SalesOrderDetailPage', { order: { id } });
  }
}
