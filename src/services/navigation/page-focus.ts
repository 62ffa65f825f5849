/** What opened another page from a page. */
const openers = new WeakMap<Element, Element>();

/** Not what has the focus: an indicator that still fades takes it back, and some browsers give none to a button. */
let tapped: Element | undefined;
window.addEventListener(
  'click',
  (event) => {
    const path = event.composedPath().filter((target) => target instanceof Element);
    // A text field would bring up the keyboard.
    tapped = path.find((target) => target.matches('button, a, [tabindex]'));
  },
  true,
);

/** Coming back to the page gives the focus back. To be called at once: the next tap may follow. */
export function rememberFocus(): void {
  const root = tapped?.getRootNode();
  const page = (root instanceof ShadowRoot ? root.host : tapped)?.closest('.ion-page');
  if (page) openers.set(page, tapped!);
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
  const target = (opener?.isConnected && (opener as HTMLElement)) || heading || page;
  if (target !== opener) target.tabIndex = -1;
  target.focus({ preventScroll: true });
}
