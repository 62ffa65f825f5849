import { inject } from '@angular/core';
import { injectPageStack } from '../../services/navigation/page-stack';
import { BuilderData } from './builder-data';

/**
 * Opens the builder's own order beside a page of the builder: the beginning of ordering apart from the cart, which no
 * page offers yet. The editor of a reel says which one it edits, and learns whether that one was removed.
 */
export function injectOpenMyOrder(): (editedReelId?: string) => Promise<boolean> {
  const data = inject(BuilderData);
  const stack = injectPageStack();
  const look = { cssClass: 'myOrderPopover', backdropDismiss: false };
  return async (editedReelId) => {
    const builder = data.opened;
    return !!builder && !!(await stack.openModal('MyOrderPage', { builder, editedReelId }, look));
  };
}
