/** From the categories to the cart: one script, since the user goes through all of it. */
export { ProductConfigWrapperPage } from './categories/product-config-wrapper.page';
export { KeypadPage } from './keypad/keypad.page';
export { ProductGroupsPage } from './product-groups/product-groups.page';
