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
import { injectPageStack } from '../../../services/navigation/page-stack';
import { injectOpenMyOrder } from '../../builder/open-my-order';
import type { ReelKind, StoredReels } from '../../builder/reel-records';
import { ReelStore } from '../../builder/reel-store';
import { ScrollHintComponent } from '../../builder/scroll-hint.component';
import { CartRequests } from '../../cart/cart-requests';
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
  private readonly cart = inject(CartRequests);
  private readonly events = injectEvents();
  private readonly store = inject(ReelStore);
  protected readonly stack = injectPageStack();
  readonly openMyOrder = injectOpenMyOrder();

  protected readonly reels = resource({
    loader: async () => {
      const [parallel, single] = await Promise.all([this.store.read('parallel'), this.store.read('single')]);
      return { parallel, single };
    },
  });

  /** A reel stays on the device when its line is removed from the cart, or when nobody has learned of its order. */
  protected readonly places = resource({
    params: () =>
      this.reels.hasValue() ? Object.values(this.reels.value()).flatMap((all) => all.map(({ id }) => id)) : undefined,
    loader: ({ params }) => this.cart.findReels(params),
  });

  private readonly area = viewChild<ElementRef<HTMLElement>>('area');
  private readonly hint = viewChild.required(ScrollHintComponent);

  constructor() {
    afterRenderEffect(() => {
      const area = this.area();
      if (area) this.hint().show(area.nativeElement);
    });
    this.events.on('webOrder:changed', () => this.reels.reload()); // what was ordered has left the device
    this.events.on('cartLines:updated', () => this.reels.reload()); // one may have reached the cart late
  }

  /** What the user should know of a reel that is not in the cart. */
  protected whereaboutsOf({ id }: StoredReels[ReelKind]): string | undefined {
    const places = this.places.hasValue() ? this.places.value() : undefined;
    if (!places || places.get(id) === 'in cart') return undefined;
    return places.get(id) === 'submitted' ? 'Already submitted' : 'Not in your cart';
  }

  ionViewWillEnter(): void {
    this.reels.reload();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Product Builder Wire Reel Existing Reel List Page');
  }
}
