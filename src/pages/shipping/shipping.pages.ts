// What the steps of an order open.
export { NewAddressPage } from './new-address/new-address.page';
export { ShippingAddressesPage } from './shipping-addresses/shipping-addresses.page';
export { ShippingContactPage } from './shipping-contact/shipping-contact.page';
