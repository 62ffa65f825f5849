import { NgComponentOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  afterNextRender,
  afterRenderEffect,
  booleanAttribute,
  computed,
  inject,
  input,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import type { Type } from '@angular/core';
import { IonButton, IonButtons, IonHeader, IonIcon, IonToolbar } from '@ionic/angular';
import { NumberUtil } from '../../models/number-util';
import { logFault } from '../../services/backend-error';
import { EventBus } from '../../services/events';
import { CacheService } from '../../services/kept/cache.service';
import { PageCode } from '../../services/navigation/page-code';
import { injectPageStack } from '../../services/navigation/page-stack';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import type { SearchComponent } from '../search/search.component';

const loadSearch = () => import('../search/search.component').then((m) => m.SearchComponent);

/**
 * The bar at the top of nearly every page: the way back, the company, the search and the cart. What stands inside
 * its element follows below: a page that always shows the search puts a `<product-search>` there.
 */
@Component({
  selector: 'header-nav',
  imports: [IonButton, IonButtons, IonHeader, IonIcon, IonToolbar, NgComponentOutlet],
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

  private readonly search = viewChild<NgComponentOutlet<SearchComponent>>(NgComponentOutlet);
  private readonly code = inject(PageCode);
  private readonly generalData = inject(GeneralDataService);
  private readonly cache = inject(CacheService);
  private readonly events = inject(EventBus);
  protected readonly stack = injectPageStack();

  /** Until the user's data has loaded, as on an offline start, only the back button shows. */
  protected readonly data = this.generalData.data;
  protected readonly logo = resource({ loader: () => this.cache.getWebsiteLogo() });
  protected readonly cartNumber = computed(() => this.data()?.activeCart.Total_Cart_Items__c ?? 0);
  protected readonly cartBadge = computed(() => NumberUtil.abbreviateNumber(this.cartNumber(), 1));

  /** Comes behind the page. `@defer` would never ask again for what failed once. */
  protected readonly searchCode = signal<Type<SearchComponent> | undefined>(undefined);
  /** The icon was tapped before the search was there. */
  private readonly searchWanted = signal(false);

  constructor() {
    afterNextRender(() => {
      if (this.showSearchIcon()) loadSearch().then((search) => this.searchCode.set(search), logFault);
    });
    afterRenderEffect(() => {
      const search = this.searchWanted() && this.search()?.componentInstance;
      if (!search) return;
      this.searchWanted.set(false);
      search.openAutoSuggest();
    });
  }

  protected openCart(): void {
    if (this.inProductBuilder()) this.events.publish('close:product:picker', true);
    else this.events.publish('go:to:cart');
  }

  protected async openSearch(): Promise<void> {
    const search = this.search()?.componentInstance;
    if (search) return search.openAutoSuggest();
    const code = await this.code.orTell(loadSearch());
    this.searchCode.set(code);
    this.searchWanted.set(!!code);
  }
}
