import {
  ChangeDetectionStrategy,
  Component,
  afterRenderEffect,
  booleanAttribute,
  computed,
  inject,
  input,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton, IonButtons, IonHeader, IonIcon, IonToolbar } from '@ionic/angular';
import { NumberUtil } from '../../models/number-util';
import { EventBus } from '../../services/events';
import { CacheService } from '../../services/kept/cache.service';
import { injectPageStack } from '../../services/navigation/page-stack';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { SearchComponent } from '../search/search.component';

/**
 * The bar at the top of nearly every page: the way back, the company, the search and the cart. What stands inside
 * its element follows below: a page that always shows the search puts a `<product-search>` there.
 */
@Component({
  selector: 'header-nav',
  imports: [IonButton, IonButtons, IonHeader, IonIcon, IonToolbar, SearchComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './header-nav.component.html',
  styleUrls: ['../theme-toolbar.scss', './header-nav.component.scss'],
})
export class HeaderNavComponent {
  readonly hideLogo = input(false, { transform: booleanAttribute });
  readonly headerText = input('');
  readonly inProductBuilder = input(false, { transform: booleanAttribute });
  readonly showSearchIcon = input(false);
  /** For a page that is the end or the beginning of something: going back closes that. */
  readonly closes = input(false, { transform: booleanAttribute });
  /** For a page that is left by its own buttons only. */
  readonly hideBack = input(false, { transform: booleanAttribute });
  /** For the pages of the cart itself. */
  readonly hideCart = input(false, { transform: booleanAttribute });

  private readonly search = viewChild<SearchComponent>('search');
  private readonly generalData = inject(GeneralDataService);
  private readonly cache = inject(CacheService);
  private readonly events = inject(EventBus);
  protected readonly stack = injectPageStack();

  /** Until the user's data has loaded, as on an offline start, only the back button shows. */
  protected readonly data = this.generalData.data;
  protected readonly logo = resource({ loader: () => this.cache.getWebsiteLogo() });
  protected readonly cartNumber = computed(() => this.data()?.activeCart.Total_Cart_Items__c ?? 0);
  protected readonly cartBadge = computed(() => NumberUtil.abbreviateNumber(this.cartNumber(), 1));

  /** The icon was tapped before the search was there. */
  protected readonly searchWanted = signal(false);

  constructor() {
    afterRenderEffect(() => {
      const search = this.searchWanted() && this.search();
      if (!search) return;
      this.searchWanted.set(false);
      search.openAutoSuggest();
    });
  }

  protected openCart(): void {
    if (this.inProductBuilder()) this.events.publish('close:product:picker', true);
    else this.events.publish('go:to:cart');
  }

  protected openSearch(): void {
    if (this.search()) this.search()?.openAutoSuggest();
    else this.searchWanted.set(true);
  }
}
