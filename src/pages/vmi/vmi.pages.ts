// One module for all of them: who has opened the first page has the others too when the connection is lost.
export { VmiFailedOrderDetailsPage } from './failed-work/vmi-failed-order-details.page';
export { VmiFailedTransactionDetailsPage } from './failed-work/vmi-failed-transaction-details.page';
export { VmiLandingPage } from './landing/vmi-landing.page';
export { VmiManagerLandingPage } from './manager-landing/vmi-manager-landing.page';
export { VmiOfflineOrdersPage } from './offline-orders/vmi-offline-orders.page';
export { VmiOrderConfirmationPage } from './order-confirmation/vmi-order-confirmation.page';
export { VmiOrderMethodSelectPage } from './order-method/vmi-order-method-select.page';
export { VmiOrderVerificationPage } from './verification/vmi-order-verification.page';
export { VmiPlaceOrderMenuPage } from './place-order-menu/vmi-place-order-menu.page';
export { VmiPlaceOrderScanPage } from './scan/vmi-place-order-scan.page';
export { VmiTransactionAccountInfoPage } from './account-info/vmi-transaction-account-info.page';
