import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  appId: 'com.example.customerportal',
  appName: 'Customer Portal',
  webDir: 'dist',
  // A log of the calls to the device would hold access tokens and card data.
  loggingBehavior: 'none',
  // For weak eyes. No field is smaller than 16 px, so nothing jumps when one is focused.
  zoomEnabled: true,
  // As in .browserslistrc.
  android: { minWebViewVersion: 111 },
  plugins: {
    // The organisation and the search service are called past the web view, whose origin they don't know.
    CapacitorHttp: { enabled: true },
    // A notification that arrives while the app is open is shown by the app itself.
    PushNotifications: { presentationOptions: [] },
    SplashScreen: { launchAutoHide: false },
    // Dark on the start screen and at the lower edge; the app colours the upper one.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
  },
};

export default config;
