import { ElementRef, inject } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { Messages } from '../../services/messages';
import { focusFirstProblem } from './problems';

/** For a page that has marked what is missing or wrong in it: says so, and then brings the user to the first of it. */
export function injectProblemAlert(): (options: AlertOptions) => Promise<void> {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const messages = inject(Messages);
  return async (options) => {
    await (await messages.alert(options)).onDidDismiss();
    focusFirstProblem(element);
  };
}
