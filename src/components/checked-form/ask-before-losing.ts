import { Injectable, inject } from '@angular/core';
import { Messages } from '../../services/messages';
import { injectPageStack } from '../../services/navigation/page-stack';

/** The same question for all that the user would lose, so that it is asked once. */
@Injectable({ providedIn: 'root' })
class LossQuestion {
  private readonly messages = inject(Messages);
  readonly ask = () => {
    const message = 'Are you sure you want to leave? What you have entered will be lost.';
    return this.messages.confirm({ message }, 'Yes, Leave', 'Cancel');
  };
}

/** Asks the user who leaves the page whether what was entered there may go. Call it while the page is created. */
export function askBeforeLosing(isEntered: () => boolean): void {
  injectPageStack().askBeforeLeaving(isEntered, inject(LossQuestion).ask);
}
