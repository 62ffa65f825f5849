import { provideZonelessChangeDetection } from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import { iosTransitionAnimation, mdTransitionAnimation, provideIonicAngular } from '@ionic/angular';
import { MyApp } from './app/app';
import { registerIcons } from './app/icons';
import { pages } from './app/pages';
import { PAGES } from './services/page-stack';

registerIcons();

bootstrapApplication(MyApp, {
  providers: [
    provideZonelessChangeDetection(),
    provideIonicAngular({
      useSetInputAPI: true,
      backButtonIcon: 'zuv-arrow-back',
      backButtonText: '',
      // Otherwise fetched for the first page that is opened, which may be after the connection is lost.
      navAnimation: (page, options) =>
        (options.mode === 'ios' ? iosTransitionAnimation : mdTransitionAnimation)(page, options),
    }),
    { provide: PAGES, useValue: pages },
  ],
}).catch((error) => console.error(error));
