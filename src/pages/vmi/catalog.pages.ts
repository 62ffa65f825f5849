// One small module for the pages that need a connection, or each would cost a round trip.
export { VmiPlaceOrderPage } from './browse/vmi-place-order.page';
export { VmiProductFilterPage } from './catalog/vmi-product-filter.page';
