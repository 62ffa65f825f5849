/** How often a toast looks at what is below it. */
const LOOK = 150;
/** A finger can hold a page half-way. */
const LONGEST_SLIDE = 1000;
/** Between toasts. */
const GAP = 8;

/**
 * The tabs and the page's main action stay within reach of the thumb: toasts lie above them, each above the one before.
 * One that would cover what the user needs next lies at the top of the page instead.
 */
export function placeToasts(toasts: readonly HTMLIonToastElement[]): void {
  let foot = footOfPage();
  for (const toast of toasts) {
    const needed = neededAbove(foot);
    const header = needed?.closest('.ion-page')?.querySelector('ion-header')?.getBoundingClientRect();
    toast.classList.toggle('at-top', !!needed);
    // From the top it is counted from there: a keyboard that comes or goes must not carry it off the screen meanwhile.
    const place = needed ? `calc(100% - ${header?.bottom ?? 0}px)` : `${window.innerHeight - foot}px`;
    toast.style.setProperty('--foot', place);
    if (!needed) foot -= (toast.shadowRoot?.querySelector('.toast-wrapper')?.clientHeight ?? 0) + GAP;
  }
}

/** Settles when no page slides: a toast that came sooner would have to move at once, to where the next page wants it. */
export async function pageAtRest(): Promise<void> {
  const giveUp = performance.now() + LONGEST_SLIDE;
  // Ionic lets no tap through meanwhile.
  while (document.querySelector('.ion-page[style*="pointer-events"]') && performance.now() < giveUp)
    await new Promise((passed) => setTimeout(passed, 30));
}

/**
 * Calls back whenever something else has come below a toast: another page, its main action, or the device's keyboard.
 * What is still on its way there doesn't count. Ends with the returned function.
 */
export function whenPageChanges(changed: () => void): () => void {
  let last = below();
  let known = last;
  const looks = setInterval(() => {
    const now = below();
    const isSettled = now.page === last.page && now.foot === last.foot;
    last = now;
    if (!isSettled || (now.page === known.page && now.foot === known.foot)) return;
    known = now;
    changed();
  }, LOOK);
  return () => clearInterval(looks);
}

function below() {
  const [middle] = document.elementsFromPoint(window.innerWidth / 2, window.innerHeight / 3);
  return { page: middle?.closest('.ion-page'), foot: footOfPage() };
}

/** Where the tabs begin, or the main action of the page. */
function footOfPage(): number {
  const bars = [...document.querySelectorAll<HTMLElement>('ion-tab-bar, :not([inert]) > ion-nav ion-footer')]
    .filter((bar) => bar.offsetParent)
    .map((bar) => bar.getBoundingClientRect());
  const tabs = document.querySelector('ion-tab-bar')?.getBoundingClientRect();
  const onTablet = document.querySelector('ion-modal.window > app-page-stack')?.getBoundingClientRect();
  const edges = [window.innerHeight, tabs?.top ?? NaN, onTablet?.bottom ?? NaN];
  const isAtEdge = ({ bottom }: DOMRect) => edges.some((edge) => Math.abs(edge - bottom) < 2);
  return Math.min(window.innerHeight, ...bars.filter(isAtEdge).map(({ top }) => top));
}

/** On a short screen, the button that is pressed next or the field that is typed in can stand where a toast would lie. */
function neededAbove(edge: number): Element | undefined {
  const places = [0.25, 0.5, 0.75].flatMap((part) =>
    [24, 60].map((height) => [window.innerWidth * part, edge - height]),
  );
  return places
    .flatMap(([x, y]) => document.elementsFromPoint(x, y))
    .find((each) => each.matches('ion-content ion-button, ion-content :is(input, textarea):focus'));
}
