/*
 * Confirms a submission and leads on to the VMI account. The `of` input picks one entry of
 * `texts`, which supplies the header, the sentence on the page and the screen name for analytics.
 * The footer button and the taken-over way back both end in `returnToVmiAccount`, so neither leads
 * back to the pages on which the work was submitted.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { EmailUtil } from '../../../models/email-util';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { goOn } from '../../stock-work/way-on';
import type { WayOn } from '../../stock-work/way-on';
import type { VmiOrderType } from '../../stock-work/work-records';

/**
 * A quote request is only a flag on the content of an order, but a case of its own here, because
 * it is worded differently.
 */
type Submitted = VmiOrderType | 'quote' | 'products';

/**
 * Each case needs an entry, or this doesn't compile. A quote request shares its screen name with a
 * replenishment.
 */
const texts: Record<Submitted, { title: string; outcome: string; screenName: string }> = {
  replenishment: {
    title: 'Order Confirmation',
    outcome: 'Thank you, we have received your order.',
    screenName: 'VMI Order Confirmation',
  },
  quote: {
    title: 'Quote Request Confirmation',
    outcome: 'Thank you, we have received your quote request.',
    screenName: 'VMI Order Confirmation',
  },
  scaninout: {
    title: 'Scan In/Out (Adjustment)',
    outcome: 'Your adjustment transaction has been submitted successfully.',
    screenName: 'VMI Scan In Out Adjustment Confirmation',
  },
  cyclecount: {
    title: 'Adjustment Transaction',
    outcome: 'Your cycle count transaction has been submitted successfully.',
    screenName: 'VMI Cycle Count Success',
  },
  products: {
    title: 'Request New VMI Product',
    outcome: 'Thank you, we have recieved your product request.',
    screenName: 'VMI Product Request Confirmation',
  },
};

/** Tells that the organisation has what was submitted, and leads back to managed stock. */
@Component({
  selector: 'page-vmi-order-confirmation',
  imports: [HeaderNavComponent, IonContent, IonFooter, IonIcon, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav closes hideLogo hideCart [headerText]="texts().title" />
    <ion-content>
      <section class="outcome">
        <ion-icon name="zuv-check" aria-hidden="true" />
        <h1>{{ texts().outcome }}</h1>
        @if (of() === 'replenishment') {
          <p>An email confirmation has been sent to {{ email }}.</p>
          <p>Your order may take some time to arrive in your Orders.</p>
        }
      </section>
    </ion-content>
    <ion-footer><page-button label="Return to VMI Account" (buttonClick)="returnToVmiAccount()" /></ion-footer>
  `,
})
export class VmiOrderConfirmationPage {
  /** What was submitted. */
  readonly of = input.required<Submitted>();

  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack<WayOn>();

  /**
   * Inside the arrow function `texts` is the table above, not this field.
   */
  protected readonly texts = computed(() => texts[this.of()]);
  /**
   * Read once, when the page is created. It is formatted for every case, though only a
   * replenishment shows it.
   */
  protected readonly email = EmailUtil.formatEmailsCsv(inject(GeneralDataService).getUser().Email);

  /**
   * Registered at creation, so it holds before the page is first shown.
   */
  constructor() {
    this.stack.takeOverBack(() => this.returnToVmiAccount());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', this.texts().screenName);
  }

  /**
   * The promise is handed on, so whoever calls this can wait until the navigation is done.
   */
  protected returnToVmiAccount(): Promise<void> {
    return goOn(this.stack, 'vmi');
  }
}
