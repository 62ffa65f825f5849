import { DestroyRef, inject } from '@angular/core';
import { Messages } from '../messages';
import { injectPageStack } from './page-stack';

/**
 * For a page that is nothing without its record. The function loads it behind an indicator; if that fails, it tells the
 * user, closes the page and gives nothing.
 */
export function injectDetailLoader() {
  const messages = inject(Messages);
  const stack = injectPageStack();
  const destroyRef = inject(DestroyRef);
  return async <T>(loading: string, failed: string, load: () => Promise<T>): Promise<T | undefined> => {
    try {
      return await messages.whileLoading(loading, load);
    } catch {
      if (destroyRef.destroyed) return undefined;
      const alert = await messages.alert({ message: failed });
      await alert.onDidDismiss();
      await stack.close();
      return undefined;
    }
  };
}
