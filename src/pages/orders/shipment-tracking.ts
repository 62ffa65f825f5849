import { injectPageStack } from '../../services/page-stack';
import { openWebAddress } from '../../services/web-address';
import type { SalesOrderShipment } from './web-order';

/** Leads to the carrier's page, over a choice where there are several shipments. */
export function injectShipmentTracking() {
  const stack = injectPageStack();
  return (shipments: SalesOrderShipment[]) =>
    shipments.length > 1
      ? stack.open('TrackShipmentListPage', { shipments })
      : openWebAddress(shipments[0].trackingUrl);
}
