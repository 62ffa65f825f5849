import { HomePage } from '../pages/home/home/home.page';
import { offline } from '../services/navigation/page-code';
import { LoadingOfflinePage } from './offline/loading-offline.page';

/** The steps of an order come with the pages that they open: a connection lost on the way must not keep those away. */
const withShipping = async <Steps>(steps: Promise<Steps>): Promise<Steps> =>
  (await Promise.all([steps, import('../pages/shipping/shipping.pages')]))[0];

/** Every page that can be opened, by name. A page's code loads when it is first opened. */
export const pages = {
  TabBarConfigPage: () => import('./tab-bar-config/tab-bar-config.page').then((m) => m.TabBarConfigPage),
  MorePage: () => import('./more/more.page').then((m) => m.MorePage),
  // In the start-up code, since it is needed when nothing can be fetched.
  LoadingOfflinePage: async () => LoadingOfflinePage,
  ...offline('likeOpener', {
    AccountPickerPage: () =>
      import('../components/account-picker/account-picker.page').then((m) => m.AccountPickerPage),
    ListPickerPage: () => import('../components/list-picker/list-picker.page').then((m) => m.ListPickerPage),
    ScannerBackdropPage: () =>
      import('../components/scanner-backdrop/scanner-backdrop.page').then((m) => m.ScannerBackdropPage),
  }),

  // In the start-up code, since loading the first screen separately would take two more round trips.
  HomePage: async () => HomePage,
  UploadPhotoPage: () => import('../pages/home/upload-photo/upload-photo.page').then((m) => m.UploadPhotoPage),
  FrequentlyPurchasedProductsPage: () =>
    import('../pages/home/frequently-purchased/frequently-purchased.page').then(
      (m) => m.FrequentlyPurchasedProductsPage,
    ),
  FrequentlyPurchasedProductsFilterPage: () =>
    import('../pages/home/frequently-purchased-filter/frequently-purchased-filter.page').then(
      (m) => m.FrequentlyPurchasedProductsFilterPage,
    ),

  SearchGridPage: () => import('../pages/catalog/search-grid/search-grid.page').then((m) => m.SearchGridPage),
  ViewAllProductsPage: () =>
    import('../pages/catalog/view-all-products/view-all-products.page').then((m) => m.ViewAllProductsPage),
  ProductDetailPage: () =>
    import('../pages/catalog/product-detail/product-detail.page').then((m) => m.ProductDetailPage),
  SimilarProductsPage: () =>
    import('../pages/catalog/similar-products/similar-products.page').then((m) => m.SimilarProductsPage),
  AddProductKeywordPage: () =>
    import('../pages/catalog/add-product-keyword/add-product-keyword.page').then((m) => m.AddProductKeywordPage),

  CartPage: () => import('../pages/cart/cart/cart.page').then((m) => m.CartPage),
  ShoppingCartNotePage: () => import('../pages/cart/note/shopping-cart-note.page').then((m) => m.ShoppingCartNotePage),

  CheckoutAddressPage: () =>
    withShipping(import('../pages/checkout/checkout.pages')).then((m) => m.CheckoutAddressPage),
  CheckoutPaymentPage: () => import('../pages/checkout/checkout.pages').then((m) => m.CheckoutPaymentPage),
  CvvInfoPage: () => import('../pages/checkout/cvv-info/cvv-info.page').then((m) => m.CvvInfoPage),
  OrderVerificationPage: () => import('../pages/checkout/checkout.pages').then((m) => m.OrderVerificationPage),
  CheckoutErrorPage: () => import('../pages/checkout/checkout.pages').then((m) => m.CheckoutErrorPage),
  CheckoutCompletePage: () => import('../pages/checkout/checkout.pages').then((m) => m.CheckoutCompletePage),

  ShippingAddressesPage: () => import('../pages/shipping/shipping.pages').then((m) => m.ShippingAddressesPage),
  NewAddressPage: () => import('../pages/shipping/shipping.pages').then((m) => m.NewAddressPage),
  ShippingContactPage: () => import('../pages/shipping/shipping.pages').then((m) => m.ShippingContactPage),
  ShippingOptionSelectPage: () =>
    import('../pages/shipping/shipping-option-select/shipping-option-select.page').then(
      (m) => m.ShippingOptionSelectPage,
    ),

  OrderListPage: () => import('../pages/orders/order-list/order-list.page').then((m) => m.OrderListPage),
  OrderFilterPage: () => import('../pages/orders/order-filter/order-filter.page').then((m) => m.OrderFilterPage),
  SalesOrderDetailPage: () =>
    import('../pages/orders/sales-order-detail/sales-order-detail.page').then((m) => m.SalesOrderDetailPage),
  SalesOrderItemDetailPage: () =>
    import('../pages/orders/sales-order-item-detail/sales-order-item-detail.page').then(
      (m) => m.SalesOrderItemDetailPage,
    ),
  WebOrderDetailPage: () =>
    import('../pages/orders/web-order-detail/web-order-detail.page').then((m) => m.WebOrderDetailPage),
  WebOrderItemDetailPage: () =>
    import('../pages/orders/web-order-item-detail/web-order-item-detail.page').then((m) => m.WebOrderItemDetailPage),
  OrderApproveRejectNotePage: () =>
    import('../pages/orders/order-approve-reject-note/order-approve-reject-note.page').then(
      (m) => m.OrderApproveRejectNotePage,
    ),
  ShareOrderPage: () => import('../pages/orders/share-order/share-order.page').then((m) => m.ShareOrderPage),
  TrackShipmentListPage: () =>
    import('../pages/orders/track-shipment-list/track-shipment-list.page').then((m) => m.TrackShipmentListPage),

  MyListsPage: () => import('../pages/my-lists/my-lists/my-lists.page').then((m) => m.MyListsPage),
  CreateNewListPage: () =>
    import('../pages/my-lists/create-new-list/create-new-list.page').then((m) => m.CreateNewListPage),
  MyListDetailsPage: () =>
    import('../pages/my-lists/my-list-details/my-list-details.page').then((m) => m.MyListDetailsPage),
  MyListDetailsNamePage: () =>
    import('../pages/my-lists/my-list-details-name/my-list-details-name.page').then((m) => m.MyListDetailsNamePage),
  MyListPermissionPage: () =>
    import('../pages/my-lists/my-list-permission/my-list-permission.page').then((m) => m.MyListPermissionPage),
  MyListDetailFilterPage: () =>
    import('../pages/my-lists/my-list-detail-filter/my-list-detail-filter.page').then((m) => m.MyListDetailFilterPage),
  MyListAddPage: () => import('../pages/my-lists/my-list-add/my-list-add.page').then((m) => m.MyListAddPage),

  QuoteListPage: () => import('../pages/quotes/quote-list/quote-list.page').then((m) => m.QuoteListPage),
  QuoteFilterPage: () => import('../pages/quotes/quote-filter/quote-filter.page').then((m) => m.QuoteFilterPage),
  QuoteDetailsPage: () => import('../pages/quotes/quote-details/quote-details.page').then((m) => m.QuoteDetailsPage),
  QuoteItemPage: () => import('../pages/quotes/quote-item/quote-item.page').then((m) => m.QuoteItemPage),
  BuildQuotePage: () => import('../pages/quotes/build-quote.pages').then((m) => m.BuildQuotePage),
  AddQuoteItemsPage: () => import('../pages/quotes/build-quote.pages').then((m) => m.AddQuoteItemsPage),
  JobPickerPage: () => import('../pages/quotes/build-quote.pages').then((m) => m.JobPickerPage),
  QuoteRequestConfirmationPage: () =>
    import('../pages/quotes/build-quote.pages').then((m) => m.QuoteRequestConfirmationPage),
  QuoteRequestListPage: () =>
    import('../pages/quotes/quote-request-list/quote-request-list.page').then((m) => m.QuoteRequestListPage),
  QuoteRequestFilterPage: () =>
    import('../pages/quotes/quote-request-filter/quote-request-filter.page').then((m) => m.QuoteRequestFilterPage),
  QuoteRequestDetailsPage: () =>
    import('../pages/quotes/quote-request-details/quote-request-details.page').then((m) => m.QuoteRequestDetailsPage),
  QuoteRequestItemPage: () =>
    import('../pages/quotes/quote-request-item/quote-request-item.page').then((m) => m.QuoteRequestItemPage),

  RepairWarrantyAddProductPage: () =>
    import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyAddProductPage),
  RepairWarrantyAddProductSearchPage: () =>
    import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyAddProductSearchPage),
  RepairWarrantyAddressPage: () =>
    withShipping(import('../pages/repair/repair.pages')).then((m) => m.RepairWarrantyAddressPage),
  RepairWarrantyHomePage: () => import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyHomePage),
  RepairWarrantyOrderConfirmationPage: () =>
    import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyOrderConfirmationPage),
  RepairWarrantyOrderListPage: () => import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyOrderListPage),
  RepairWarrantyPendingQuoteDetailPage: () =>
    import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyPendingQuoteDetailPage),
  RepairWarrantyPendingQuoteListPage: () =>
    import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyPendingQuoteListPage),
  RepairWarrantyProcessedQuoteDetailPage: () =>
    import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyProcessedQuoteDetailPage),
  RepairWarrantyProcessedQuoteListPage: () =>
    import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyProcessedQuoteListPage),
  RepairWarrantyQuoteRequestConfirmationPage: () =>
    import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyQuoteRequestConfirmationPage),
  RepairWarrantyQuoteRequestPage: () =>
    import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyQuoteRequestPage),
  RepairWarrantyVerifyPage: () => import('../pages/repair/repair.pages').then((m) => m.RepairWarrantyVerifyPage),

  InvoiceListPage: () => import('../pages/billing/invoice-list/invoice-list.page').then((m) => m.InvoiceListPage),
  InvoiceFilterPage: () =>
    import('../pages/billing/invoice-filter/invoice-filter.page').then((m) => m.InvoiceFilterPage),
  CreditMemoListPage: () =>
    import('../pages/billing/credit-memo-list/credit-memo-list.page').then((m) => m.CreditMemoListPage),
  CreditMemoFilterPage: () =>
    import('../pages/billing/credit-memo-filter/credit-memo-filter.page').then((m) => m.CreditMemoFilterPage),
  CreditMemoDetailPage: () =>
    import('../pages/billing/credit-memo-detail/credit-memo-detail.page').then((m) => m.CreditMemoDetailPage),
  CreditMemoItemPage: () =>
    import('../pages/billing/credit-memo-item/credit-memo-item.page').then((m) => m.CreditMemoItemPage),
  StatementsListPage: () =>
    import('../pages/billing/statements-list/statements-list.page').then((m) => m.StatementsListPage),
  StatementsFilterPage: () =>
    import('../pages/billing/statements-filter/statements-filter.page').then((m) => m.StatementsFilterPage),

  JobListPage: () => import('../pages/jobs/job-list/job-list.page').then((m) => m.JobListPage),
  JobListFilterPage: () =>
    import('../pages/jobs/job-list-filter/job-list-filter.page').then((m) => m.JobListFilterPage),
  JobDetailPage: () => import('../pages/jobs/job-detail/job-detail.page').then((m) => m.JobDetailPage),
  JobInfoPage: () => import('../pages/jobs/job-info/job-info.page').then((m) => m.JobInfoPage),
  InvolvedPartiesPage: () =>
    import('../pages/jobs/involved-parties/involved-parties.page').then((m) => m.InvolvedPartiesPage),
  JobItemDetailPage: () =>
    import('../pages/jobs/job-item-detail/job-item-detail.page').then((m) => m.JobItemDetailPage),
  ReleaseMaterialsPage: () =>
    import('../pages/jobs/release-materials/release-materials.page').then((m) => m.ReleaseMaterialsPage),
  DocumentListPage: () => import('../pages/jobs/document-list/document-list.page').then((m) => m.DocumentListPage),
  DocumentListFilterPage: () =>
    import('../pages/jobs/document-list-filter/document-list-filter.page').then((m) => m.DocumentListFilterPage),
  JobDocumentUploadPage: () =>
    import('../pages/jobs/document-upload/document-upload.page').then((m) => m.JobDocumentUploadPage),
  ReportListPage: () => import('../pages/jobs/report-list/report-list.page').then((m) => m.ReportListPage),
  ReportListFilterPage: () =>
    import('../pages/jobs/report-list-filter/report-list-filter.page').then((m) => m.ReportListFilterPage),
  CustomerInventoryPage: () =>
    import('../pages/jobs/customer-inventory/customer-inventory.page').then((m) => m.CustomerInventoryPage),

  ...offline('always', {
    ResourcesPage: () => import('../pages/resources/offline.pages').then((m) => m.ResourcesPage),
    ResourcesChartsPage: () => import('../pages/resources/offline.pages').then((m) => m.ResourcesChartsPage),
    AmpacityInfoPage: () => import('../pages/resources/offline.pages').then((m) => m.AmpacityInfoPage),
    ConduitInfoPage: () => import('../pages/resources/offline.pages').then((m) => m.ConduitInfoPage),
  }),

  VmiPlaceOrderPage: () => import('../pages/vmi/catalog.pages').then((m) => m.VmiPlaceOrderPage),
  VmiProductFilterPage: () => import('../pages/vmi/catalog.pages').then((m) => m.VmiProductFilterPage),
  VmiProductCatalogPage: () => import('../pages/vmi/catalog.pages').then((m) => m.VmiProductCatalogPage),
  VmiProductDetailPage: () => import('../pages/vmi/catalog.pages').then((m) => m.VmiProductDetailPage),
  VmiEditProductPage: () => import('../pages/vmi/catalog.pages').then((m) => m.VmiEditProductPage),
  VmiProductRequestPage: () => import('../pages/vmi/catalog.pages').then((m) => m.VmiProductRequestPage),
  VmiDefaultSettingsPage: () => import('../pages/vmi/catalog.pages').then((m) => m.VmiDefaultSettingsPage),
  VmiReportsMenuPage: () => import('../pages/vmi/reports-menu/vmi-reports-menu.page').then((m) => m.VmiReportsMenuPage),
  VmiReportPage: () => import('../pages/vmi/report/vmi-report.page').then((m) => m.VmiReportPage),
  VmiReportFilterPage: () =>
    import('../pages/vmi/report-filter/vmi-report-filter.page').then((m) => m.VmiReportFilterPage),

  VmiToolCatalogListPage: () =>
    import('../pages/tools/catalog-list/vmi-tool-catalog-list.page').then((m) => m.VmiToolCatalogListPage),
  VmiToolCatalogListFilterPage: () =>
    import('../pages/tools/catalog-filter/vmi-tool-catalog-list-filter.page').then(
      (m) => m.VmiToolCatalogListFilterPage,
    ),
  VmiToolCatalogCreatePage: () =>
    import('../pages/tools/catalog-create/vmi-tool-catalog-create.page').then((m) => m.VmiToolCatalogCreatePage),
  VmiToolCatalogDetailPage: () =>
    import('../pages/tools/catalog-detail/vmi-tool-catalog-detail.page').then((m) => m.VmiToolCatalogDetailPage),
  VmiToolListFilterPage: () =>
    import('../pages/tools/tool-filter/vmi-tool-list-filter.page').then((m) => m.VmiToolListFilterPage),
  VmiToolDetailPage: () => import('../pages/tools/tool-detail/vmi-tool-detail.page').then((m) => m.VmiToolDetailPage),
  VmiAddToolPage: () => import('../pages/tools/add-tool/vmi-add-tool.page').then((m) => m.VmiAddToolPage),
  VmiToolCheckInOutCatalogSelectPage: () =>
    import('../pages/tools/catalog-select/vmi-tool-check-in-out-catalog-select.page').then(
      (m) => m.VmiToolCheckInOutCatalogSelectPage,
    ),
  VmiToolCheckInOutBrowsePage: () =>
    import('../pages/tools/browse/vmi-tool-check-in-out-browse.page').then((m) => m.VmiToolCheckInOutBrowsePage),
  VmiToolManagerReportsLandingPage: () =>
    import('../pages/tools/reports-landing/vmi-tool-manager-reports-landing.page').then(
      (m) => m.VmiToolManagerReportsLandingPage,
    ),
  VmiToolsOverdueCatalogsPage: () =>
    import('../pages/tools/report-catalogs/vmi-tools-overdue-catalogs.page').then((m) => m.VmiToolsOverdueCatalogsPage),
  VmiToolsOverdueListPage: () =>
    import('../pages/tools/report-list/vmi-tools-overdue-list.page').then((m) => m.VmiToolsOverdueListPage),

  AccountPage: () => import('../pages/account/account/account.page').then((m) => m.AccountPage),
  MyProfilePage: () => import('../pages/account/my-profile/my-profile.page').then((m) => m.MyProfilePage),
  UpdateProfilePage: () =>
    import('../pages/account/update-profile/update-profile.page').then((m) => m.UpdateProfilePage),
  ChangePasswordPage: () =>
    import('../pages/account/change-password/change-password.page').then((m) => m.ChangePasswordPage),
  ChangeAccountPage: () =>
    import('../pages/account/change-account/change-account.page').then((m) => m.ChangeAccountPage),
  SavedAddressesPage: () =>
    import('../pages/account/saved-addresses/saved-addresses.page').then((m) => m.SavedAddressesPage),
  AddEditAddressPage: () =>
    import('../pages/account/add-edit-address/add-edit-address.page').then((m) => m.AddEditAddressPage),

  DiscussionListPage: () =>
    import('../pages/discussions/discussion-list/discussion-list.page').then((m) => m.DiscussionListPage),
  DiscussionDetailPage: () =>
    import('../pages/discussions/discussion-detail/discussion-detail.page').then((m) => m.DiscussionDetailPage),
  DiscussionAttachmentListPage: () =>
    import('../pages/discussions/discussion-attachment-list/discussion-attachment-list.page').then(
      (m) => m.DiscussionAttachmentListPage,
    ),
  DiscussionAttachmentUploadPage: () =>
    import('../pages/discussions/discussion-attachment-upload/discussion-attachment-upload.page').then(
      (m) => m.DiscussionAttachmentUploadPage,
    ),

  NotificationsPage: () =>
    import('../pages/notifications/notifications/notifications.page').then((m) => m.NotificationsPage),
  JobsForNotificationsPage: () =>
    import('../pages/notifications/follow-pickers/jobs-for-notifications.page').then((m) => m.JobsForNotificationsPage),
  AccountsForNotificationsPage: () =>
    import('../pages/notifications/follow-pickers/accounts-for-notifications.page').then(
      (m) => m.AccountsForNotificationsPage,
    ),

  UserManagementPage: () =>
    import('../pages/users/user-management/user-management.page').then((m) => m.UserManagementPage),
  UserManagementFilterPage: () =>
    import('../pages/users/user-management-filter/user-management-filter.page').then((m) => m.UserManagementFilterPage),
  AddEditUserPage: () => import('../pages/users/add-edit-user/add-edit-user.page').then((m) => m.AddEditUserPage),
  UserAdditionalSettingsPage: () =>
    import('../pages/users/user-settings/user-additional-settings.page').then((m) => m.UserAdditionalSettingsPage),
  UserWebOrderSettingsPage: () =>
    import('../pages/users/user-settings/user-web-order-settings.page').then((m) => m.UserWebOrderSettingsPage),
  UserAccessAccountsPage: () =>
    import('../pages/users/user-access/user-access-accounts.page').then((m) => m.UserAccessAccountsPage),
  UserAccessAccountsSearchPage: () =>
    import('../pages/users/user-access/user-access-accounts-search.page').then((m) => m.UserAccessAccountsSearchPage),
  UserAccessListsPage: () =>
    import('../pages/users/user-access/user-access-lists.page').then((m) => m.UserAccessListsPage),
  UserAccessListsSearchPage: () =>
    import('../pages/users/user-access/user-access-lists-search.page').then((m) => m.UserAccessListsSearchPage),

  ...offline('withStockData', {
    VmiManagerLandingPage: () => import('../pages/vmi/vmi.pages').then((m) => m.VmiManagerLandingPage),
    VmiLandingPage: () => import('../pages/vmi/vmi.pages').then((m) => m.VmiLandingPage),
    VmiPlaceOrderMenuPage: () => import('../pages/vmi/vmi.pages').then((m) => m.VmiPlaceOrderMenuPage),
    VmiTransactionAccountInfoPage: () => import('../pages/vmi/vmi.pages').then((m) => m.VmiTransactionAccountInfoPage),
    VmiOrderMethodSelectPage: () => import('../pages/vmi/vmi.pages').then((m) => m.VmiOrderMethodSelectPage),
    VmiPlaceOrderScanPage: () => import('../pages/vmi/vmi.pages').then((m) => m.VmiPlaceOrderScanPage),
    VmiOrderVerificationPage: () => import('../pages/vmi/vmi.pages').then((m) => m.VmiOrderVerificationPage),
    VmiOrderConfirmationPage: () => import('../pages/vmi/vmi.pages').then((m) => m.VmiOrderConfirmationPage),
    VmiOfflineOrdersPage: () => import('../pages/vmi/vmi.pages').then((m) => m.VmiOfflineOrdersPage),
    VmiFailedOrderDetailsPage: () => import('../pages/vmi/vmi.pages').then((m) => m.VmiFailedOrderDetailsPage),
    VmiFailedTransactionDetailsPage: () =>
      import('../pages/vmi/vmi.pages').then((m) => m.VmiFailedTransactionDetailsPage),
    VmiToolManagerLandingPage: () => import('../pages/tools/tools.pages').then((m) => m.VmiToolManagerLandingPage),
    VmiToolCheckInOutLandingPage: () =>
      import('../pages/tools/tools.pages').then((m) => m.VmiToolCheckInOutLandingPage),
    VmiToolMethodSelectPage: () => import('../pages/tools/tools.pages').then((m) => m.VmiToolMethodSelectPage),
    VmiToolCheckInOutScanPage: () => import('../pages/tools/tools.pages').then((m) => m.VmiToolCheckInOutScanPage),
    VmiToolCheckInOutVerificationPage: () =>
      import('../pages/tools/tools.pages').then((m) => m.VmiToolCheckInOutVerificationPage),
    VmiToolCheckInOutConfirmationPage: () =>
      import('../pages/tools/tools.pages').then((m) => m.VmiToolCheckInOutConfirmationPage),
  }),

  ProductConfigWrapperPage: () => import('../pages/builder/builder.pages').then((m) => m.ProductConfigWrapperPage),
  ProductGroupsPage: () => import('../pages/builder/builder.pages').then((m) => m.ProductGroupsPage),
  KeypadPage: () => import('../pages/builder/builder.pages').then((m) => m.KeypadPage),
  FilterPopoverPage: () => import('../pages/builder/builder-order.pages').then((m) => m.FilterPopoverPage),
  MyOrderPage: () => import('../pages/builder/builder-order.pages').then((m) => m.MyOrderPage),
  PbFullCartPage: () => import('../pages/builder/builder-order.pages').then((m) => m.PbFullCartPage),
  PbCheckoutAddressPage: () =>
    withShipping(import('../pages/builder/builder-order.pages')).then((m) => m.PbCheckoutAddressPage),
  PbOrderVerificationPage: () => import('../pages/builder/builder-order.pages').then((m) => m.PbOrderVerificationPage),
  PbOrderConfirmationPage: () => import('../pages/builder/builder-order.pages').then((m) => m.PbOrderConfirmationPage),
  PbCustomerInformationPage: () =>
    import('../pages/builder/builder-order.pages').then((m) => m.PbCustomerInformationPage),
  ConfirmationPage: () => import('../pages/builder/builder-order.pages').then((m) => m.ConfirmationPage),

  WireReelExistingReelListPage: () => import('../pages/reels/reels.pages').then((m) => m.WireReelExistingReelListPage),
  WireReelSelectionPage: () => import('../pages/reels/reels.pages').then((m) => m.WireReelSelectionPage),
  WireReelNewPage: () => import('../pages/reels/reels.pages').then((m) => m.WireReelNewPage),
  WireReelEditPage: () => import('../pages/reels/reels.pages').then((m) => m.WireReelEditPage),
  SingleReelEditPage: () => import('../pages/reels/reels.pages').then((m) => m.SingleReelEditPage),
  WireReelEditAlertPage: () => import('../pages/reels/reels.pages').then((m) => m.WireReelEditAlertPage),

  ContactPage: () => import('../pages/contact/contact/contact.page').then((m) => m.ContactPage),
  ContactDetailsPage: () =>
    import('../pages/contact/contact-details/contact-details.page').then((m) => m.ContactDetailsPage),
  EmailFormPage: () => import('../pages/contact/email-form/email-form.page').then((m) => m.EmailFormPage),
};

type Pages = typeof pages;

declare module '../services/navigation/page-names' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface BuiltPages extends Pages {}
}
