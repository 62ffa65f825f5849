/** The VMI pages that later pages return to. */
export enum VmiPageName {
  VmiManagerLandingPage = 'VmiManagerLandingPage',
  VmiLandingPage = 'VmiLandingPage',
  VmiOrderMethodSelectPage = 'VmiOrderMethodSelectPage',
  VmiToolManagerLandingPage = 'VmiToolManagerLandingPage',
  VmiOfflineOrdersPage = 'VmiOfflineOrdersPage',
}
