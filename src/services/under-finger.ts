/** Two taps with a shorter pause, in milliseconds, are one by accident. */
export const FASTEST_ON_PURPOSE = 300;

/** What lies this near is hit by a second tap at the same place. */
const REACH = 24;

let finger = { x: NaN, y: NaN };
window.addEventListener('pointerdown', ({ x, y }) => (finger = { x, y }), true);

/** The finger that has opened an alert may tap again: what that would answer moves away, and the text lies there. */
export function moveAlertFromFinger(alert: HTMLElement): void {
  const box = alert.querySelector<HTMLElement>('.alert-wrapper');
  const risky = riskyUnderFinger(alert, '.alert-button:not(.alert-button-role-cancel, :only-child)');
  if (!box || !risky) return;
  const { top, bottom } = measured(alert, () => box.getBoundingClientRect());
  const down = finger.y + REACH - risky.top;
  const up = risky.bottom + REACH - finger.y;
  // One that nearly fills the screen stays: whoever can't reach its answers is worse off than by a second tap.
  if (bottom + down < window.innerHeight) box.style.translate = `0 ${down}px`;
  else if (top > up) box.style.translate = `0 ${-up}px`;
}

/** A sheet of actions rises instead, until what removes something lies above the finger. */
export function moveSheetFromFinger(sheet: HTMLElement): void {
  const last = sheet.querySelector<HTMLElement>('.action-sheet-group:last-child');
  const risky = riskyUnderFinger(sheet, '.action-sheet-destructive');
  if (!last || !risky) return;
  last.style.paddingBottom = `calc(var(--ion-safe-area-bottom, 0px) + ${risky.bottom + REACH - finger.y}px)`;
}

function riskyUnderFinger(question: HTMLElement, selector: string): { top: number; bottom: number } | undefined {
  const boxes = measured(question, () =>
    [...question.querySelectorAll(selector)].map((button) => button.getBoundingClientRect()),
  ).filter(
    ({ left, right, top, bottom }) =>
      Math.max(left - finger.x, finger.x - right, top - finger.y, finger.y - bottom) < REACH,
  );
  if (!boxes.length) return undefined;
  return { top: Math.min(...boxes.map(({ top }) => top)), bottom: Math.max(...boxes.map(({ bottom }) => bottom)) };
}

/** As it will lie once it is on screen, where it is about to come. */
function measured<T>(question: HTMLElement, measure: () => T): T {
  const sheet = question.querySelector<HTMLElement>('.action-sheet-wrapper');
  question.classList.remove('overlay-hidden');
  if (sheet) sheet.style.transform = 'none'; // it waits below the edge
  const result = measure();
  if (sheet) sheet.style.transform = '';
  question.classList.add('overlay-hidden');
  return result;
}
