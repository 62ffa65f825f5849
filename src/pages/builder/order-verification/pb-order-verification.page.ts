import { formatDate } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { BreadcrumbsHeaderComponent } from '../../../components/breadcrumbs-header/breadcrumbs-header.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { OrderStepComponent } from '../../../components/order-step/order-step.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { LabelInfoItemComponent } from '../../../components/rows/label-info-item.component';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { BuilderOrder } from '../builder-order';
import type { BuilderOrderDraft } from '../builder-order';
import { BuilderRequests } from '../builder-requests';
import type { PlacedOrder } from '../builder-requests';
import { OrderContentsComponent } from '../order-contents.component';
import { ORDER_STEPS } from '../order-steps';

/** The last step of the builder's own order: all of it for a last check. */
@Component({
  selector: 'page-pb-order-verification',
  imports: [
    BreadcrumbsHeaderComponent,
    FormRowComponent,
    FormsModule,
    HeaderNavComponent,
    LabelInfoItemComponent,
    OrderContentsComponent,
    OrderStepComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart headerText="Order Verification" />
    <order-step action="Submit Order" [disabled]="!order.count()" (next)="submitOrder()">
      <breadcrumbs-header above [breadcrumbs]="steps" activeIndex="2" />
      <builder-order-contents />
      @for (part of parts(); track part.heading) {
        <page-header isMidPageHeader [headerText]="part.heading" />
        @for (item of part.items; track item[0]) {
          <label-info-item [label]="item[0]" [value]="item[1]?.trim() || '--'" />
        }
      }
      <page-header isMidPageHeader headerText="Additional Receipts" />
      <form-row label="Send order confirmation to emails separated by commas or semi-colons">
        <textarea
          maxlength="255"
          placeholder="Enter Emails"
          inputmode="email"
          autocapitalize="off"
          spellcheck="false"
          [ngModel]="draft().details().recipients"
          (ngModelChange)="draft().change({ recipients: $event })"
        ></textarea>
      </form-row>
    </order-step>
  `,
})
export class PbOrderVerificationPage {
  readonly draft = input.required<BuilderOrderDraft>();

  private readonly events = inject(EventBus);
  private readonly account = inject(GeneralDataService).getActiveAccount();
  private readonly messages = inject(Messages);
  protected readonly order = inject(BuilderOrder);
  private readonly requests = inject(BuilderRequests);
  private readonly stack = injectPageStack();

  protected readonly steps = ORDER_STEPS;
  protected readonly parts = computed((): { heading: string; items: [string, string?][] }[] => {
    const order = this.draft().details();
    return [
      {
        heading: 'Shipping Information',
        items: [
          ['Ship Level', order.shippingOption?.label],
          ['Ship To Address', order.shippingAddress?.addressString()],
          ['Required By', order.requiredBy && formatDate(order.requiredBy, 'M/dd/yyyy', 'en-US')],
          ['Shipping Instructions', order.shippingInstructions],
        ],
      },
      { heading: 'Shipping Contact', items: [[order.contact?.name ?? '', order.contact?.phone ?? '']] },
      {
        heading: 'Order Information',
        items: [
          ['Account Name', this.account?.Account_Name__c],
          ['Account Number', this.account?.PC_Account_Number__c],
          ['PO Number', order.poNumber],
          ['Job Name', order.jobName],
          ['Ordered By', order.orderedBy],
          ['Email Address', order.email],
        ],
      },
    ];
  });

  protected async submitOrder(): Promise<void> {
    let webOrder: PlacedOrder;
    try {
      webOrder = await this.messages.whileLoading('Submitting order…', () =>
        this.requests.submitProductBuilderOrder(this.order.contents(), this.draft().details()),
      );
    } catch (error) {
      await this.messages.alert({ message: failureText(error, 'There was an error submitting the order.') });
      return;
    }
    this.events.publish('webOrder:changed');
    await this.order.clear().catch(() => undefined); // the order is placed all the same
    await this.stack.replaceAboveFirst('PbOrderConfirmationPage', { webOrder });
  }
}
