import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  inject,
  resource,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/page-stack';
import { ReelStore } from '../../builder/reel-store';
import { ScrollHintComponent } from '../../builder/scroll-hint.component';
import { WireDotComponent } from '../wire-dot.component';

/** The reels that the user keeps on this device until they are ordered. */
@Component({
  selector: 'page-wire-reel-existing-reel-list',
  imports: [HeaderNavComponent, IonContent, LoadFailedComponent, ScrollHintComponent, WireDotComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './wire-reel-existing-reel-list.page.html',
  styleUrl: './wire-reel-existing-reel-list.page.scss',
})
export class WireReelExistingReelListPage {
  private readonly events = injectEvents();
  private readonly store = inject(ReelStore);
  protected readonly stack = injectPageStack();

  protected readonly reels = resource({
    loader: async () => {
      const [parallel, single] = await Promise.all([this.store.read('parallel'), this.store.read('single')]);
      return { parallel, single };
    },
  });

  private readonly area = viewChild<ElementRef<HTMLElement>>('area');
  private readonly hint = viewChild.required(ScrollHintComponent);

  constructor() {
    afterRenderEffect(() => {
      const area = this.area();
      if (area) this.hint().show(area.nativeElement);
    });
    this.events.on('webOrder:changed', () => this.reels.reload()); // what was ordered has left the device
  }

  ionViewWillEnter(): void {
    this.reels.reload();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Product Builder Wire Reel Existing Reel List Page');
  }
}
