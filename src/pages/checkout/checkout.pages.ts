// The checkout loads as one: a connection that is lost on the way must not keep its last pages from the user.
export { CheckoutAddressPage } from './address/checkout-address.page';
export { CheckoutCompletePage } from './complete/checkout-complete.page';
export { CheckoutErrorPage } from './error/checkout-error.page';
export { CheckoutPaymentPage } from './payment/checkout-payment.page';
export { OrderVerificationPage } from './verification/order-verification.page';
