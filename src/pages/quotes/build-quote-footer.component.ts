/*
 * Shows a footer with one button that opens `BuildQuotePage`, and renders nothing at all unless an
 * account is active and the permissions allow quote requests.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonFooter } from '@ionic/angular';
import { PageButtonComponent } from '../../components/page-button/page-button.component';
import { injectPageStack } from '../../services/navigation/page-stack';
import { GeneralDataService } from '../../services/organisation/general-data.service';

/** The way to a new quote request, below a list, for users who may ask for quotes. */
@Component({
  selector: 'build-quote-footer',
  imports: [IonFooter, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (canBuildQuote) {
      <ion-footer><page-button label="Build a Quote" (buttonClick)="buildQuote()" /></ion-footer>
    }
  `,
  host: { style: 'display: contents' },
})
export class BuildQuoteFooterComponent {
  private readonly generalData = inject(GeneralDataService);
  private readonly stack = injectPageStack();

  /**
   * Worked out once, when the component is created. It is a plain field and not a signal, so a
   * later switch of account does not change it. An account without an `Id` counts as none.
   */
  protected readonly canBuildQuote =
    !!this.generalData.getActiveAccount()?.Id && this.generalData.getPermissions().allowRequestQuote;

  protected buildQuote(): void {
    void this.stack.open('BuildQuotePage');
  }
}
