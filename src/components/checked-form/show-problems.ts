import type { AlertOptions } from '@ionic/angular';
import { focusFirstProblem } from './problems';
import type { Messages } from '../../services/messages';

/** Tells that something is missing or wrong, and then brings the user to the first field that is marked so. */
export async function showProblems(messages: Messages, options: AlertOptions, page: HTMLElement): Promise<void> {
  await (await messages.alert(options)).onDidDismiss();
  focusFirstProblem(page);
}
