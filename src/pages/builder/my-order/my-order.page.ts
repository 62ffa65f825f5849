import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { BuilderOrder } from '../builder-order';
import type { OpenBuilder } from '../open-builder';
import { OrderContentsComponent } from '../order-contents.component';

/** The builder's own order in a panel at the side, and the way to place it. */
@Component({
  selector: 'page-my-order',
  imports: [IonContent, IonFooter, IonIcon, OrderContentsComponent, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-content>
      <header class="row">
        <h1 class="text">
          My Order <span class="status">{{ order.count() }}</span>
        </h1>
        <button type="button" class="link" (click)="stack.close()">
          CLOSE <ion-icon name="zuv-close" aria-hidden="true" />
        </button>
      </header>
      <builder-order-contents
        [builder]="builder()"
        (editReel)="openReel($event.page, $event.reelId)"
        (reelRemoved)="$event === editedReelId() && stack.close(true)"
      />
      @if (!order.count()) {
        <p class="notice">No products in order</p>
      }
    </ion-content>
    <ion-footer
      ><page-button label="Create Order" [disabled]="!order.count()" (buttonClick)="createOrder()"
    /></ion-footer>
  `,
  styles: `
    h1 {
      margin: 0;
      font-size: 18px;
      font-weight: 700;
    }
  `,
})
export class MyOrderPage {
  /** Whether the reel that is edited below was removed. */
  declare readonly closesWith: boolean;
  readonly builder = input.required<OpenBuilder>();
  readonly editedReelId = input<string>();

  protected readonly order = inject(BuilderOrder);
  protected readonly stack = injectPageStack<this['closesWith']>();

  protected async createOrder(): Promise<void> {
    const below = await this.makeWay();
    await below?.replaceAboveFirst('PbFullCartPage', { builder: this.builder() });
  }

  protected async openReel(page: 'WireReelEditPage' | 'SingleReelEditPage', reelId: string): Promise<void> {
    const below = await this.makeWay();
    await below?.replaceAboveFirst(page, { reelId });
  }

  /** Gives the stack below, unless a page in it has unsaved work that the user wants to keep. */
  private async makeWay() {
    const below = this.stack.below();
    if (!(await below?.mayGoBack('first'))) return undefined;
    await this.stack.closeModal();
    return below;
  }
}
