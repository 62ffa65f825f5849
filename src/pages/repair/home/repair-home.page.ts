/*
 * Shows a list of tiles and opens the page that belongs to the one tapped. Three tiles are fixed,
 * and the constructor adds a fourth if the permissions allow orders. The page name in a tile
 * serves both as the target and as the key that the template tracks.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { EventBus } from '../../../services/events';
import type { PlainPageName } from '../../../services/navigation/page-names';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';

/** Where everything about repairs and warranties begins. */
@Component({
  selector: 'page-repair-warranty-home',
  imports: [HeaderNavComponent, IonContent, IonIcon, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="Repair/Warranty" />
      <nav class="wide" aria-label="Repair/Warranty">
        @for (tile of tiles; track tile.page) {
          <button type="button" class="card" (click)="open(tile.page)">
            <ion-icon [name]="tile.icon" aria-hidden="true" />
            <span class="text">
              <strong>{{ tile.title }}</strong>
              <span class="detail">{{ tile.description }}</span>
            </span>
          </button>
        }
      </nav>
    </ion-content>
  `,
  styleUrl: './repair-home.page.scss',
})
export class RepairWarrantyHomePage {
  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();

  protected readonly tiles: { page: PlainPageName; title: string; icon: string; description: string }[] = [
    {
      page: 'RepairWarrantyAddProductPage',
      title: 'New Request',
      icon: 'zuv-add',
      description: 'Create a new repair/warranty quote request.',
    },
    {
      page: 'RepairWarrantyPendingQuoteListPage',
      title: 'Pending Quotes',
      icon: 'zuv-requested-quotes',
      description: 'View repair/warranty quotes that have been requested.',
    },
    {
      page: 'RepairWarrantyProcessedQuoteListPage',
      title: 'Processed Quotes',
      icon: 'zuv-quotes',
      description: 'View processed repair/warranty quotes to see available options.',
    },
  ];

  constructor() {
    // Permissions are read once, when the page is created. The array is no signal, so the tile has
    // to be added before the first rendering; a later push would not by itself refresh an OnPush
    // component.
    if (inject(GeneralDataService).getPermissions().showOrdersAndInvoices)
      this.tiles.push({
        page: 'RepairWarrantyOrderListPage',
        title: 'Orders',
        icon: 'zuv-orders',
        description: 'View completed repair/warranty orders and check status.',
      });
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'RepairWarrantyHome');
  }

  protected open(page: PlainPageName): void {
    // The result of the opened page is not awaited, as nothing here depends on it.
    void this.stack.open(page);
  }
}
