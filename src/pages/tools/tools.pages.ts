// One module for all of them: who has opened the first page has the others too when the connection is lost.
export { VmiToolCheckInOutConfirmationPage } from './confirmation/vmi-tool-check-in-out-confirmation.page';
export { VmiToolCheckInOutLandingPage } from './check-in-out-landing/vmi-tool-check-in-out-landing.page';
export { VmiToolCheckInOutScanPage } from './scan/vmi-tool-check-in-out-scan.page';
export { VmiToolCheckInOutVerificationPage } from './verification/vmi-tool-check-in-out-verification.page';
export { VmiToolManagerLandingPage } from './manager-landing/vmi-tool-manager-landing.page';
export { VmiToolMethodSelectPage } from './method-select/vmi-tool-method-select.page';
