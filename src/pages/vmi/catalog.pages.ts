// One module for the pages that need a connection, or each would cost a round trip.
export { VmiDefaultSettingsPage } from './default-settings/vmi-default-settings.page';
export { VmiEditProductPage } from './catalog/vmi-edit-product.page';
export { VmiPlaceOrderPage } from './browse/vmi-place-order.page';
export { VmiProductCatalogPage } from './catalog/vmi-product-catalog.page';
export { VmiProductDetailPage } from './catalog/vmi-product-detail.page';
export { VmiProductFilterPage } from './catalog/vmi-product-filter.page';
export { VmiProductRequestPage } from './product-request/vmi-product-request.page';
