/** Asks what becomes of unsaved work; false keeps the page. */
export type Question = () => boolean | Promise<boolean>;

/** What something on a page does when the user wants to leave. */
interface WayBack {
  element: HTMLElement;
  isUnsaved?: () => boolean;
  ask?: Question;
  /** Goes where one step back leads, in place of the page below. */
  lead?: () => unknown;
}
const waysBack = new Set<WayBack>();

/** Returns what ends it. */
export function addWayBack(way: WayBack): () => void {
  waysBack.add(way);
  return () => waysBack.delete(way);
}

const on = (page: Element) => [...waysBack].filter(({ element }) => page.contains(element));

export const leadOf = (page: Element): WayBack['lead'] => on(page).findLast(({ lead }) => lead)?.lead;

export const holdsUnsaved = (page: Element): boolean => on(page).some(({ isUnsaved }) => isUnsaved?.());

/** Asks the pages that would close, the top one first, until one wants to stay. */
export async function mayLeave(pages: Element[]): Promise<boolean> {
  const asked = new Set<Question>();
  for (const { isUnsaved, ask } of pages.toReversed().flatMap(on)) {
    if (!ask || asked.has(ask) || !isUnsaved?.()) continue;
    if (!(await ask())) return false;
    asked.add(ask);
  }
  return true;
}

/** Swiping back begins with a `pop` of Ionic's stack; only there does a page follow the finger. */
export function askBeforeSwipe(nav: HTMLIonNavElement, goBack: () => unknown): void {
  const pop = nav.pop.bind(nav);
  nav.pop = async (...how) => {
    const page = nav.lastElementChild;
    if (!page || !on(page).length) return pop(...how);
    goBack();
    return false;
  };
}
