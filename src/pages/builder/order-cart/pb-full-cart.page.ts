import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { BreadcrumbsHeaderComponent } from '../../../components/breadcrumbs-header/breadcrumbs-header.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { OrderStepComponent } from '../../../components/order-step/order-step.component';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { BuilderOrder, BuilderOrderDraft } from '../builder-order';
import type { OpenBuilder } from '../open-builder';
import { OrderContentsComponent } from '../order-contents.component';
import { ORDER_STEPS } from '../order-steps';

/** The first step of the builder's own order: what it consists of. */
@Component({
  selector: 'page-pb-full-cart',
  imports: [BreadcrumbsHeaderComponent, HeaderNavComponent, OrderContentsComponent, OrderStepComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo hideCart headerText="Shopping Cart" />
    <order-step action="Proceed With Order" [disabled]="!order.count()" (next)="goToCheckoutAddress()">
      <breadcrumbs-header above [breadcrumbs]="steps" activeIndex="0" />
      <builder-order-contents [builder]="builder()" (editReel)="openReel($event.page, $event.reelId)" />
      @if (phone) {
        <p class="notice">
          Need help? Give us a call at <a [href]="'tel:' + phone">{{ phone }}</a>.
        </p>
      }
    </order-step>
  `,
})
export class PbFullCartPage {
  readonly builder = input.required<OpenBuilder>();

  private readonly stack = injectPageStack();
  protected readonly order = inject(BuilderOrder);
  protected readonly steps = ORDER_STEPS;
  protected readonly phone = inject(GeneralDataService).getWebsite().Phone__c;
  private readonly draft = new BuilderOrderDraft();

  protected goToCheckoutAddress(): void {
    void this.stack.open('PbCheckoutAddressPage', { draft: this.draft });
  }

  protected openReel(page: 'WireReelEditPage' | 'SingleReelEditPage', reelId: string): void {
    void this.stack.replaceAboveFirst(page, { reelId });
  }
}
