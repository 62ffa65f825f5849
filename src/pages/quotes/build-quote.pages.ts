// They load as one: a connection that is lost on the way must not keep the confirmation from the user.
export { AddQuoteItemsPage } from './add-quote-items/add-quote-items.page';
export { BuildQuotePage } from './build-quote/build-quote.page';
export { JobPickerPage } from './job-picker/job-picker.page';
export { QuoteRequestConfirmationPage } from './quote-request-confirmation/quote-request-confirmation.page';
