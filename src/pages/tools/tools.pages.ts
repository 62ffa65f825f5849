// One module for all of them: who has opened the first page has the others too when the connection is lost.
export { VmiToolManagerLandingPage } from './manager-landing/vmi-tool-manager-landing.page';
