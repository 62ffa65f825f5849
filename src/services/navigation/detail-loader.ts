import { DestroyRef, inject } from '@angular/core';
import type { WritableSignal } from '@angular/core';
import { Messages } from '../messages';
import { orNothing } from '../request-time';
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

/**
 * Shows the record as it is now, after something has changed it; not over what the page has taken in meanwhile. If that
 * fails, what is on screen stays.
 */
export async function showAnew<T>(shown: WritableSignal<T>, read: () => Promise<T | undefined>): Promise<void> {
  const before = shown();
  const now = await orNothing(read());
  if (now && shown() === before) shown.set(now);
}
