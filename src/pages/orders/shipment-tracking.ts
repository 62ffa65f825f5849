import { injectPageStack } from '../../services/page-stack';
import { openWebAddress } from '../../services/web-address';
import type { SalesOrderShipment } from './web-order';

/** Opens the carrier's tracking page; with several shipments, the user chooses one first. */
export function injectShipmentTracking() {
  const stack = injectPageStack();
  return (shipments: SalesOrderShipment[]) =>
    shipments.length > 1
      ? stack.open('TrackShipmentListPage', { shipments })
      : openWebAddress(shipments[0].trackingUrl);
}
