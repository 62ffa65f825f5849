/*
 * Gathers the order from the draft for a last look and sends it. Everything shown is computed from
 * the draft's details, so a change made on an earlier page appears here without copying. Sending
 * goes through RepairRequests under a loading message; success announces the change and moves on
 * to the confirmation, while failure leaves the user on this page with the draft intact.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { OrderStepComponent } from '../../../components/order-step/order-step.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { EditRowComponent } from '../../../components/rows/edit-row.component';
import { LabelInfoItemComponent } from '../../../components/rows/label-info-item.component';
import { dayText } from '../../../models/day';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { OrderSummaryComponent } from '../../shipping/order-summary.component';
import { RepairWarrantyCheckoutBreadcrumbsComponent } from '../checkout-breadcrumbs.component';
import { orderAmounts } from '../repair-amounts';
import type { RepairOrderDraft } from '../repair-drafts';
import { RepairOptionComponent } from '../repair-option.component';
import { RepairRequests } from '../repair-requests';
import type { CompleteOrder, RepairOrderSubmitResult } from '../repair-requests';

/** Shows the whole order of a repair for a last check, and sends it. */
@Component({
  selector: 'page-repair-warranty-verify',
  imports: [
    EditRowComponent,
    FormRowComponent,
    FormsModule,
    HeaderNavComponent,
    LabelInfoItemComponent,
    OrderStepComponent,
    OrderSummaryComponent,
    PageHeaderComponent,
    RepairOptionComponent,
    RepairWarrantyCheckoutBreadcrumbsComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './verify.page.html',
  styles: `
    /* In a single column the summary follows the item. */
    .after-summary {
      order: 1;
    }
  `,
})
export class RepairWarrantyVerifyPage {
  /**
   * The draft itself is handed over, not a copy of its values, and its details are read as a
   * function inside computed.
   */
  readonly draft = input.required<RepairOrderDraft>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(RepairRequests);
  private readonly stack = injectPageStack();

  /**
   * Read once when the page is made, unlike the values below, which follow the draft.
   */
  protected readonly permissions = inject(GeneralDataService).getPermissions();
  protected readonly details = computed(() => this.draft().details());
  protected readonly amounts = computed(() => orderAmounts(this.details()));
  protected readonly requiredBy = computed(() => dayText(this.details().requiredBy));
  /**
   * The account number falls back to the one on the quote where no account record has any. Empty
   * name parts are filtered out before joining, so a missing first name leaves no space in front
   * of the last.
   */
  protected readonly orderInformation = computed(() => {
    const { account, quote, poNumber, jobName, profile, email } = this.details();
    return [
      { label: 'Account Name', value: account?.Account_Name__c },
      { label: 'Account Number', value: account?.PC_Account_Number__c ?? quote?.accountNumber },
      { label: 'PO Number', value: poNumber },
      { label: 'Job Name', value: jobName },
      { label: 'Ordered by', value: [profile?.firstName, profile?.lastName].filter(Boolean).join(' ') },
      { label: 'Email Address', value: email },
    ];
  });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Repair Warranty Verify');
  }

  /**
   * Goes back over several pages to the quote, where the option is chosen; the shipping
   * information is just one page back.
   */
  protected editRepairWarranty(): void {
    void this.stack.closeTo('RepairWarrantyProcessedQuoteDetailPage');
  }

  protected editShippingInformation(): void {
    void this.stack.close();
  }

  /**
   * The cast to CompleteOrder checks nothing at run time, so the earlier steps must have filled
   * the required fields before this page opens.
   */
  protected async submitOrder(): Promise<void> {
    let responseData: RepairOrderSubmitResult;
    try {
      responseData = await this.messages.whileLoading('Submitting order…', () =>
        this.requests.submitRepairOrder(this.details() as CompleteOrder),
      );
    } catch (error) {
      // The return after the alert matters: without it the event would go out and the confirmation
      // would open with no reply to show.
      await this.messages.alert({ message: failureText(error, 'There was an error submitting the order.') });
      return;
    }
    // Published here for a reply that came in time; for a late one the service publishes the same
    // event itself.
    this.events.publish('webOrder:changed');
    await this.stack.replaceAboveFirst('RepairWarrantyOrderConfirmationPage', { responseData });
  }
}
