// They load as one: a connection that is lost on the way must not keep the last pages of a request or an order away.
export { RepairWarrantyAddProductPage } from './add-product/add-product.page';
export { RepairWarrantyAddProductSearchPage } from './product-search/product-search.page';
export { RepairWarrantyAddressPage } from './address/address.page';
export { RepairWarrantyHomePage } from './home/repair-home.page';
export { RepairWarrantyOrderConfirmationPage } from './order-confirmation/order-confirmation.page';
export { RepairWarrantyOrderListPage } from './order-list/order-list.page';
export { RepairWarrantyPendingQuoteDetailPage } from './pending-detail/pending-detail.page';
export { RepairWarrantyPendingQuoteListPage } from './pending-list/pending-list.page';
export { RepairWarrantyProcessedQuoteDetailPage } from './processed-detail/processed-detail.page';
export { RepairWarrantyProcessedQuoteListPage } from './processed-list/processed-list.page';
export { RepairWarrantyQuoteRequestConfirmationPage } from './request-confirmation/request-confirmation.page';
export { RepairWarrantyQuoteRequestPage } from './quote-request/quote-request.page';
export { RepairWarrantyVerifyPage } from './verify/verify.page';
