import { makeEnvironmentProviders, provideAppInitializer } from '@angular/core';
import type { EnvironmentProviders } from '@angular/core';
import { iosTransitionAnimation, mdTransitionAnimation } from '@ionic/angular';
import type { IonicConfig } from '@ionic/core';
import { AngularDelegate, ConfigToken } from '@ionic/angular/common';
import { initialize } from '@ionic/core/components';

const config: IonicConfig & { useSetInputAPI: boolean } = {
  useSetInputAPI: true,
  hardwareBackButton: true, // in a browser too
  // Ionic would fetch these when the first page opens, which fails once the connection is lost.
  navAnimation: (page, options) =>
    (options.mode === 'ios' ? iosTransitionAnimation : mdTransitionAnimation)(page, options),
};

/**
 * Ionic's own `provideIonicAngular` brings Angular's router with it, a tenth of the start-up script,
 * for addresses that this application doesn't have.
 */
export function provideIonic(): EnvironmentProviders {
  return makeEnvironmentProviders([
    { provide: ConfigToken, useValue: config },
    provideAppInitializer(() => {
      document.documentElement.classList.add('ion-ce');
      initialize(config);
    }),
    AngularDelegate,
  ]);
}
