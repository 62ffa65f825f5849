/*
 * Shows the particulars of a job and its addresses in two accordions. Both lists of rows are
 * computed from the job input, so they follow when another job is passed in, and the template does
 * no formatting of the rows itself. No request is made here.
 */
import { formatPercent } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { accordionItems } from '../../../models/accordion-item';
import { formatAmount } from '../../../models/amount';
import { injectEvents } from '../../../services/events';
import type { Job } from '../job';

/** What is known of a job, and its addresses. */
@Component({
  selector: 'page-job-info',
  imports: [AccordionListComponent, HeaderNavComponent, IonContent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="Job Info" [secondaryText]="job().jobNumber ? '(Job ' + job().jobNumber + ')' : ''" />
      <accordion-list accordionTitle="JOB DETAILS" [accordionItems]="jobDetailItems()" />
      <accordion-list accordionTitle="ADDRESSES" [accordionItems]="addressesItems()" />
    </ion-content>
  `,
})
export class JobInfoPage {
  readonly job = input.required<Job>();

  private readonly events = injectEvents();

  /**
   * An amount of 0 is handed to formatAmount as null, just like a missing one. The retention has
   * to be a fraction, since formatPercent multiplies by 100: 0.1 becomes 10.00% and 0.05 becomes
   * 05.00%, because '2.2-2' asks for at least two digits before the point and exactly two after
   * it. A retention of 0 gives an empty text, not 00.00%.
   */
  protected readonly jobDetailItems = computed(() => {
    const job = this.job();
    return accordionItems({
      'Job ID': job.jobNumber,
      'Job Name': job.jobName,
      'Account Number': job.accountNumber,
      'Customer PO Number': job.poNumber,
      Status: job.status,
      'Project Manager': job.projectManagerName,
      'Tenant Improvement': job.tenantImprovement,
      'Housing track #': job.housingTrackNumber,
      'Lot/Phase/Building #': job.lotNumber,
      'Total Amt of Job Elec Contract': formatAmount(job.electricContractJobAmount || null),
      'Retention Percentage': job.retentionPercentage ? formatPercent(job.retentionPercentage, 'en-US', '2.2-2') : '',
      'Sell Price': formatAmount(job.materialSellPrice || null),
      'Material Description': job.materialDescription,
      'Job Terms': job.jobTerms,
      'First Shipment': job.firstShipDate,
      'Last Shipment': job.lastShipDate,
      'Inside Salesperson': job.insideSalesPersonName,
      'Inside Salesperson #': job.insideSalesPersonNumber,
      'Outside Salesperson': job.outsideSalesPersonName,
      'Outside Salesperson #': job.outsideSalesPersonNumber,
    });
  });
  /**
   * Shipping and billing address must both be present and still carry their addressString method.
   * A job copied through JSON would lose such methods and make this throw, so pass the object on
   * as it was read.
   */
  protected readonly addressesItems = computed(() =>
    accordionItems({
      'Job Site Location': this.job().jobsiteLocation,
      'Ship To Address': this.job().shippingAddress.addressString(),
      'Bill to Address': this.job().billingAddress.addressString(),
    }),
  );

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Job Info');
  }
}
