import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { injectOpenMyOrder } from '../../builder/open-my-order';
import type { ReelKind } from '../../builder/reel-records';

/** The first question about a new reel. */
@Component({
  selector: 'page-wire-reel-selection',
  imports: [HeaderNavComponent, IonContent, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideLogo inProductBuilder headerText="Wire Reels" />
    <ion-content>
      <div class="centred">
        <div>
          <h2>Would you like to build a single or parallel reel?</h2>
          <div class="kinds">
            <page-button inline outline label="Single" (buttonClick)="build('single')" />
            <page-button inline outline label="Parallel" (buttonClick)="build('parallel')" />
          </div>
        </div>
      </div>
    </ion-content>
  `,
  styles: `
    h2 {
      margin: 0 0 20px;
      font-size: 22px;
      font-weight: 700;
      text-align: center;
      text-wrap: balance;
    }
    .kinds {
      display: flex;
      justify-content: center;
    }
    page-button {
      width: 200px;
    }
  `,
})
export class WireReelSelectionPage {
  private readonly events = injectEvents();
  private readonly stack = injectPageStack();
  readonly openMyOrder = injectOpenMyOrder();

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Product Builder Wire Reel Selection Page');
  }

  protected build(kind: ReelKind): void {
    void this.stack.open('WireReelNewPage', { kind });
  }
}
