/** What had the focus on a page when another was opened from it. */
const openers = new WeakMap<Element, Element>();

/** Coming back to the page gives the focus back. */
export function rememberFocus(page: Element | null | undefined): void {
  const active = document.activeElement;
  if (!page || !active || !page.contains(active)) return;
  // A text field would bring up the keyboard.
  if (!active.matches('input, textarea')) openers.set(page, active);
}

/**
 * Tells those who can't see it that another page is on top: the focus goes to its heading, which also names the
 * dialog that the page stands in. A page that has given the focus to a field itself keeps it there.
 */
export async function takeFocus(page: HTMLElement, stack: Element): Promise<void> {
  const heading = page.querySelector<HTMLElement>('h1') ?? page.querySelector<HTMLElement>('ion-title, .header-text');
  const dialog = stack.closest('ion-modal');
  const name = heading?.textContent?.trim();
  if (name) dialog?.shadowRoot?.querySelector('[role="dialog"]')?.setAttribute('aria-label', name);

  const active = document.activeElement;
  const overlay = active?.closest<HTMLIonLoadingElement>('ion-loading, ion-alert, ion-action-sheet, ion-popover');
  if (overlay) {
    await overlay.onDidDismiss();
    if (page.isConnected && !page.classList.contains('ion-page-hidden')) await takeFocus(page, stack);
    return;
  }
  // Elsewhere, as on the tab bar, the user is still at work; the page on its way out has no use for the focus.
  const isFree = !active || active === document.body || active === dialog || stack.contains(active);
  if (!isFree || page.contains(active)) return;

  const opener = openers.get(page);
  openers.delete(page);
  const target = (opener?.isConnected && (opener as HTMLElement)) || heading || page;
  if (target !== opener) target.tabIndex = -1;
  target.focus({ preventScroll: true });
}
