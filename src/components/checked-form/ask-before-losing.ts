import { inject } from '@angular/core';
import { Messages } from '../../services/messages';
import { injectPageStack } from '../../services/navigation/page-stack';

/** Asks the user who leaves the page whether what was entered there may go. Call it while the page is created. */
export function askBeforeLosing(isEntered: () => boolean): void {
  const messages = inject(Messages);
  const message = 'Are you sure you want to leave? What you have entered will be lost.';
  injectPageStack().askBeforeLeaving(() => !isEntered() || messages.confirm({ message }, 'Yes, Leave', 'Cancel'));
}
