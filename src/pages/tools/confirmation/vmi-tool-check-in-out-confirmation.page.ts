import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { LabelInfoItemComponent } from '../../../components/rows/label-info-item.component';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { isCheckout } from '../../stock-work/tool-records';
import type { ListedTool } from '../../stock-work/tool-records';
import { toolTransactionKinds } from '../../stock-work/tool-transaction-kinds';
import { goOn } from '../../stock-work/way-on';
import type { WayOn } from '../../stock-work/way-on';
import type { ToolTransactionType } from '../../stock-work/work-records';
import { failText } from '../fail-text';
import { ToolSummaryComponent } from '../tool-summary.component';

/** Tells which tools were taken or returned, and leads back to the tool manager. */
@Component({
  selector: 'page-vmi-tool-check-in-out-confirmation',
  imports: [
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    LabelInfoItemComponent,
    PageButtonComponent,
    PageHeaderComponent,
    ToolSummaryComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav closes hideLogo hideCart [headerText]="out() ? 'Checkout Confirmation' : 'Check–In Confirmation'" />
    <ion-content>
      <section class="outcome">
        @if (refused().length) {
          <ion-icon class="bad" name="zuv-alert" aria-hidden="true" />
          <h1>
            {{ count() - refused().length }} of {{ count() }} tools
            {{ count() - refused().length === 1 ? 'was' : 'were' }} checked {{ out() ? 'out' : 'in' }}.
          </h1>
        } @else if (out()) {
          <ion-icon name="zuv-check" aria-hidden="true" />
          <h1>Thank you, you have successfully completed your tool checkout.</h1>
          <p>
            Once you have finished using the tools, you can use the Tool Check In feature to return them to the catalog.
          </p>
        } @else {
          <ion-icon name="zuv-check" aria-hidden="true" />
          <h1>All checked in!</h1>
          <p>
            Thank you for returning your tools. Your VMI account has been updated, and you may check out more tools.
          </p>
        }
      </section>
      @if (refused().length) {
        <page-header isMidPageHeader [headerText]="out() ? 'Not Checked Out' : 'Not Checked In'" />
        @for (tool of refused(); track tool.assetNumber) {
          <div class="row">
            <tool-summary [tool]="tool">
              <span class="problem">{{ tool.failReason ? failText(tool) : '' }}</span>
            </tool-summary>
          </div>
        }
      }
      @if (notes()) {
        <label-info-item [label]="notesLabel()" [value]="notes()" />
      }
    </ion-content>
    <ion-footer><page-button label="Return to Tool Manager" (buttonClick)="returnToToolManager()" /></ion-footer>
  `,
  styles: `
    .problem {
      display: block;
      margin-top: 4px;
      color: var(--zuv-error);
      font-size: 14px;
    }
  `,
})
export class VmiToolCheckInOutConfirmationPage {
  readonly type = input.required<ToolTransactionType>();
  readonly notes = input<string | null>();
  /** How many tools were to be taken or returned. */
  readonly count = input.required<number>();
  readonly refused = input.required<readonly ListedTool[]>();

  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack<WayOn>();

  protected readonly failText = failText;
  protected readonly out = computed(() => isCheckout(this.type()));
  protected readonly notesLabel = computed(() => toolTransactionKinds[this.type()].notes);

  constructor() {
    this.stack.takeOverBack(() => this.returnToToolManager());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Check In Out Confirmation');
    // The pages between would ask whether the tools on their lists may be lost.
    void this.stack.leadBackTo('VmiToolManagerLandingPage');
  }

  /** The notice of failed transactions can have led here from anywhere. */
  protected async returnToToolManager(): Promise<void> {
    if (!(await this.stack.closeTo('VmiToolManagerLandingPage', 'vmi'))) await goOn(this.stack, 'vmi');
  }
}
