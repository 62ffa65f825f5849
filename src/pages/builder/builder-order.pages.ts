/** The builder's own order and quote request, apart from the cart. They open by name; no page offers them yet. */
export { FilterPopoverPage } from './attribute-filter/filter-popover.page';
export { ConfirmationPage } from './confirmations/confirmation.page';
export { PbOrderConfirmationPage } from './confirmations/pb-order-confirmation.page';
export { MyOrderPage } from './my-order/my-order.page';
export { PbCheckoutAddressPage } from './order-address/pb-checkout-address.page';
export { PbFullCartPage } from './order-cart/pb-full-cart.page';
export { PbOrderVerificationPage } from './order-verification/pb-order-verification.page';
export { PbCustomerInformationPage } from './quote-request/pb-customer-information.page';
