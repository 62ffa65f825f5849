/*
 * Lists the shipments it is handed as buttons with order number, tracking number and ship date,
 * and opens the tracking page of the one tapped. It loads nothing itself: injectShipmentTracking
 * passes the list along when an order has more than one shipment. The tapped row hands its
 * trackingUrl straight to openWebAddress.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { dayText } from '../../../models/day';
import { openWebAddress } from '../../../services/device/web-address';
import { injectEvents } from '../../../services/events';
import type { SalesOrderShipment } from '../web-order';

/** Which of an order's shipments to follow. */
@Component({
  selector: 'page-track-shipment-list',
  imports: [HeaderNavComponent, IonContent, IonIcon, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="Track Order Shipments" />
      @for (shipment of shipments(); track shipment.orderNumber) {
        <button type="button" class="row" (click)="viewTrackingDetails(shipment.trackingUrl)">
          <span class="text">
            <strong>{{ shipment.orderNumber }}</strong>
            <span class="detail">Tracking #{{ shipment.trackingNumber }}</span>
          </span>
          <span class="end">{{ dayText(shipment.shipDate) }}</span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      }
    </ion-content>
  `,
})
export class TrackShipmentListPage {
  /**
   * The template tracks rows by orderNumber, so it must be unique in the list; shipmentsOf takes
   * it from the keys of srMap, which cannot repeat.
   */
  readonly shipments = input.required<SalesOrderShipment[]>();

  private readonly events = injectEvents();
  /**
   * Templates reach only members of the class, so the imported functions are kept as fields.
   */
  protected readonly dayText = dayText;
  protected readonly viewTrackingDetails = openWebAddress;

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Track Shipments');
  }
}
