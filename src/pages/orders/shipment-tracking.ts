import { openWebAddress } from '../../services/device/web-address';
import { injectPageStack } from '../../services/navigation/page-stack';
import type { SalesOrderShipment } from './web-order';

/** Opens the carrier's tracking page; with several shipments, the user chooses one first. */
export function injectShipmentTracking() {
  const stack = injectPageStack();
  return (shipments: SalesOrderShipment[]) =>
    shipments.length > 1
      ? stack.open('TrackShipmentListPage', { shipments })
      : openWebAddress(shipments[0].trackingUrl);
}
