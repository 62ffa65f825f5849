import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  Injectable,
  Type,
  computed,
  effect,
  inject,
  input,
  resource,
  viewChild,
} from '@angular/core';
import { IonNav, IonSpinner } from '@ionic/angular';
import type { ModalOptions } from '@ionic/angular';
import { injectEvents } from './events';
import { Overlays } from './overlays';
import { NOT_LOADED, PageCode } from './page-code';
import { rememberFocus, takeFocus } from './page-focus';
import type { LinkName, Offered, Openable, PageArgs, PageName, ResultOf } from './page-names';
import { Release } from './release';
import { addWayBack, askBeforeSwipe, leadOf, mayLeave } from './way-back';

type Params = Record<string, unknown>;
type ModalLook = Pick<ModalOptions, 'backdropDismiss' | 'cssClass' | 'enterAnimation' | 'leaveAnimation'>;
/** How far the user wants to go back: one page, to the first page of the stack, or out of the modal. */
type Way = 'page' | 'first' | 'modal';

/** The `open` call that a page has to answer. */
interface Call {
  result: Promise<unknown>;
  /** Only the first answer counts; one that is a promise makes the call wait for it. */
  answer: (result?: unknown) => void;
}
const calls = new WeakMap<HTMLElement, Call>();
const names = new WeakMap<HTMLElement, string>();
/** Pages on their way out, which a second tap must not close again. */
const leaving = new WeakSet<HTMLElement>();
/** The opening that is on its way in a stack. */
const openings = new WeakMap<IonNav, { settled?: Promise<unknown> }>();
/** Stacks whose pages are being asked whether the user may leave. */
const asking = new WeakSet<IonNav>();

/** What a closing page's buttons say has been done: a second tap on "Save" must not save twice. */
function endTaps(page: HTMLElement | undefined): () => void {
  const drop = (event: Event) => event.isTrusted && event.stopPropagation();
  page?.addEventListener('click', drop, true);
  return () => page?.removeEventListener('click', drop, true);
}

function callOf(page: HTMLElement): Call {
  let call = calls.get(page);
  if (!call) {
    let answer!: Call['answer'];
    const result = new Promise<unknown>((resolve) => (answer = resolve));
    calls.set(page, (call = { result, answer }));
  }
  return call;
}

/** Opens pages from the table over everything else, each with a stack of its own. */
@Injectable({ providedIn: 'root' })
export class Modals {
  readonly code = inject(PageCode);
  private readonly overlays = inject(Overlays);
  private opening?: string;
  /** The stacks that exist, the latest last. */
  private readonly stacks = new Set<PageStackComponent>();

  add(stack: PageStackComponent): () => void {
    this.stacks.add(stack);
    return () => this.stacks.delete(stack);
  }

  /** The stack that the user sees: that of the latest modal, else the selected tab's. */
  front(): PageStackComponent | undefined {
    return this.below();
  }

  /** What comes into sight when this modal closes. */
  below(modal?: PageStackComponent): PageStackComponent | undefined {
    const stacks = [...this.stacks];
    const modals = stacks.filter((stack) => stack.isModal);
    const covered = modal ? modals.slice(0, modals.indexOf(modal)) : modals;
    return covered.at(-1) ?? stacks.find((stack) => !stack.isModal && !stack.element.inert);
  }

  /** Whether the page that the user sees goes on working without a connection, and what it needs for that. */
  async worksOffline(): Promise<'always' | 'withStockData' | undefined> {
    for (let stack = this.front(); stack; stack = stack.isModal ? this.below(stack) : undefined) {
      const pages = stack.now();
      await pages?.settled(); // the page that is sliding in counts, too
      for (const name of (await pages?.names())?.toReversed() ?? []) {
        const worksOffline = name && this.code.worksOffline(name);
        if (worksOffline !== 'likeOpener') return worksOffline || undefined;
      }
    }
    return undefined;
  }

  /** Settles when the page begins to close, with what it closes with. */
  open<Name extends LinkName>(
    name: Openable<Name>,
    ...args: PageArgs<Name, [look?: ModalLook]>
  ): Promise<ResultOf<Name> | undefined>;
  async open(name: string, params?: Params, look?: ModalLook): Promise<unknown> {
    return (await this.show(name, params, look))?.result;
  }

  /** Settles when the page is on screen. */
  async show(
    name: string,
    params: Params = {},
    look: ModalLook = { cssClass: 'fullScreen' },
  ): Promise<{ result: Promise<unknown> } | undefined> {
    if (this.opening === name) return undefined; // a second tap while the page is on its way
    this.opening = name;
    const opener = this.front();
    rememberFocus();
    try {
      const page = await this.code.loadOrTell(name);
      if (!page) return undefined;
      const overlay = this.overlays.modal({
        component: PageStackComponent,
        componentProps: { name, page, params },
        // A tap beside it is the user's wish, which the pages in it are asked about.
        canDismiss: async (_result, role) => {
          if (role !== 'backdrop' && role !== 'gesture') return true;
          const stack = [...this.stacks].find((one) => one.modal === modal);
          void stack?.now()?.goBack('modal');
          return false;
        },
        ...look,
      });
      const modal = await this.code.showWait(overlay);
      void modal.onDidDismiss().then(() => opener?.changed());
      const result = modal.onWillDismiss().then(({ data }) => data);
      await modal.present();
      return { result };
    } finally {
      this.opening = undefined;
    }
  }
}

/**
 * The stack of pages that a page stands in: a tab's, or that of a modal.
 *
 * ```ts
 * export class MyListDetailsNamePage {
 *   declare readonly closesWith: string; // only if it closes with something
 *   readonly listName = input.required<string>(); // a parameter; `input<string>()` could be left out
 *   private readonly stack = injectPageStack<this['closesWith']>();
 *   … void this.stack.close(name);
 * }
 * const name = await this.stack.open('MyListDetailsNamePage', { listName }); // undefined if the user went back
 * if (this.stack.has('VmiManagerLandingPage')) … // for a page that may not be built yet
 * ```
 */
export class PageStack<Result = unknown> {
  /** A page may open the next one while it is still sliding in itself. */
  private readonly ownOpening?: object;

  constructor(
    private readonly nav: IonNav,
    private readonly modals: Modals,
    private readonly host: PageStackComponent | null,
    /** The page, or something in it; nothing for those outside the stack. */
    private readonly owner?: { destroyRef: DestroyRef; element: HTMLElement },
  ) {
    this.ownOpening = openings.get(nav);
  }

  /** Whether the page is built; links to others are not offered. */
  has<Name extends LinkName>(name: Name | undefined): name is Name & Offered<Name> {
    return this.modals.code.has(name);
  }

  /**
   * Settles when the opened page begins to close, with what it closes with. If the user goes back instead, it settles
   * with nothing once the page has left. If another page takes its place, that one answers. Taps that come while a
   * page is on its way open nothing.
   */
  open<Name extends LinkName>(name: Openable<Name>, ...args: PageArgs<Name>): Promise<ResultOf<Name> | undefined>;
  async open(name: string, params?: Params): Promise<unknown> {
    const page = await this.push(name, params);
    const result = page && (await callOf(page).result);
    return this.hasLeft ? undefined : result;
  }

  /** Opens a page over everything, with a stack of its own. */
  openModal<Name extends LinkName>(
    name: Openable<Name>,
    ...args: PageArgs<Name, [look?: ModalLook]>
  ): Promise<ResultOf<Name> | undefined>;
  async openModal(name: string, params?: Params, look?: ModalLook): Promise<unknown> {
    return (await this.alone(async () => (await this.load(name)) && this.modals.show(name, params, look)))?.result;
  }

  /**
   * The user's wish to go back, which the page may ask about or lead elsewhere. What a page decides itself, such as
   * after saving, is `close`.
   */
  async goBack(way: Way = 'page'): Promise<void> {
    if (this.hasLeft || asking.has(this.nav)) return;
    asking.add(this.nav);
    try {
      const { pages, index } = await this.place();
      if (leaving.has(pages[index])) return;
      const lead = way === 'page' && leadOf(pages[index]);
      if (lead) await lead();
      else if (!(await this.mayGoBack(way))) return;
      else if (way === 'page') void this.close();
      else void (way === 'first' ? this.closeToRoot() : this.closeModal());
    } finally {
      asking.delete(this.nav);
    }
  }

  /** Asks the pages that the way back closes. */
  async mayGoBack(way: Way): Promise<boolean> {
    const { pages, index } = await this.place();
    return mayLeave(way === 'page' ? [pages[index]] : pages.slice(way === 'first' ? 1 : 0));
  }

  /** Before the user's wish to go back closes the page, this has to give true: it may ask what becomes of the work. */
  askBeforeLeaving(mayLeave: () => boolean | Promise<boolean>): void {
    this.owner?.destroyRef.onDestroy(addWayBack({ element: this.owner.element, mayLeave }));
  }

  /** For a page from which going back one step leads elsewhere than to the page below, or nowhere. */
  takeOverBack(lead: () => unknown): void {
    this.owner?.destroyRef.onDestroy(addWayBack({ element: this.owner.element, lead }));
  }

  /** Closes the page without asking; the first page of a modal closes the modal. */
  async close(result?: Result): Promise<void> {
    if (this.hasLeft) return;
    const { pages, index } = await this.place();
    if (index > 0) await this.leave(pages, index, result, () => this.nav.removeIndex(index));
    else await this.host?.dismiss(result);
  }

  /** Closes the whole modal that the page stands in, however many pages are open in it. */
  async closeModal(result?: Result): Promise<void> {
    await this.host?.dismiss(result);
  }

  /**
   * Closes every page above the nearest one of this name, whose `open` call gets the result; where that one stands
   * below a modal, the modal too. False when there is none, and nothing closes.
   */
  async closeTo(name: PageName, result?: Result): Promise<boolean> {
    const { pages, index } = await this.place();
    const target = (await this.names()).slice(0, index).lastIndexOf(name);
    if (target >= 0) {
      await this.leave(pages, target + 1, result, () => this.nav.popTo(target));
      return true;
    }
    const below = this.below();
    const isNext = (await below?.names())?.at(-1) === name;
    if (!isNext && !(await below?.closeTo(name, result))) return false;
    await this.closeModal(isNext ? result : undefined);
    return true;
  }

  /** The stack that comes into sight when the modal closes, for pages that lead on there. */
  below(): PageStack<Result> | undefined {
    return this.host?.isModal ? (this.modals.below(this.host)?.now() as PageStack<Result> | undefined) : undefined;
  }

  async closeToRoot(): Promise<void> {
    const { pages } = await this.place();
    if (pages.length > 1) await this.leave(pages, 1, undefined, () => this.nav.popToRoot());
  }

  /**
   * Takes out the pages between this one and the first one of the name, so that going back leads there. What this page
   * closes with goes there too. False when none is below.
   */
  async leadBackTo(name: PageName): Promise<boolean> {
    const { pages, index } = await this.place();
    const target = (await this.names()).slice(0, index).indexOf(name);
    if (target < 0) return false;
    const between = index - target - 1;
    if (between) {
      callOf(pages[target + 1]).answer(callOf(pages[index]).result);
      await this.nav.removeIndex(target + 1, between);
    }
    return true;
  }

  /** Shows a page in place of this one. What it closes with goes to the page below. */
  replaceTop<Name extends LinkName>(name: Openable<Name>, ...args: PageArgs<Name>): Promise<void>;
  async replaceTop(name: string, params?: Params): Promise<void> {
    const { index } = await this.place();
    if (index > 0) await this.replaceFrom(index, name, params);
    else await this.setRoot(name, params);
  }

  /** Shows a page in place of all above the first one of the stack. What it closes with goes there. */
  replaceAboveFirst<Name extends LinkName>(name: Openable<Name>, ...args: PageArgs<Name>): Promise<void>;
  async replaceAboveFirst(name: string, params?: Params): Promise<void> {
    await this.replaceFrom(1, name, params);
  }

  /** Shows a page in place of all others of the stack, so that nothing leads back to them. */
  replaceAll<Name extends LinkName>(name: Openable<Name>, ...args: PageArgs<Name>): Promise<void>;
  async replaceAll(name: string, params?: Params): Promise<void> {
    await this.setRoot(name, params);
  }

  /** The names of its pages, the first one's first. */
  async names(): Promise<(string | undefined)[]> {
    const { pages } = await this.place();
    return pages.map((page, index) => names.get(page) ?? (index === 0 ? this.host?.name() : undefined));
  }

  /** Settles when no page is opening. */
  async settled(): Promise<void> {
    await openings.get(this.nav)?.settled;
  }

  /** False on the first page of a tab. */
  async canGoBack(): Promise<boolean> {
    return this.isModal || (await this.nav.canGoBack());
  }

  /** Whether the stack covers the tabs. */
  get isModal(): boolean {
    return this.host?.isModal ?? false;
  }

  private get hasLeft(): boolean {
    return !!this.owner?.destroyRef.destroyed;
  }

  /** The pages of the stack, and where this one stands among them; those outside speak for the top one. */
  private async place(): Promise<{ pages: HTMLElement[]; index: number }> {
    const pages: HTMLElement[] = [];
    for (let view; (view = await this.nav.getByIndex(pages.length))?.element;) pages.push(view.element);
    const own = this.owner?.element.closest<HTMLElement>('ion-nav > .ion-page');
    return { pages, index: own ? pages.indexOf(own) : pages.length - 1 };
  }

  /** Closes the pages from the given one on. The page below gets the result before it comes into sight. */
  private async leave(
    pages: HTMLElement[],
    from: number,
    result: unknown,
    close: () => Promise<boolean>,
  ): Promise<void> {
    if (leaving.has(pages[from])) return;
    leaving.add(pages[from]);
    pages.slice(from).forEach(endTaps);
    callOf(pages[from]).answer(result);
    await close();
  }

  /** Undefined when the page could not be loaded. */
  private push(name: string, params?: Params): Promise<HTMLElement | undefined> {
    return this.alone(async () => {
      rememberFocus();
      const component = await this.load(name);
      if (!component) return undefined;
      let page: HTMLElement | undefined;
      await this.nav.push(component, params, undefined, (_completed, _moved, view) => {
        page = view?.element;
        // Before anything else can happen to it.
        page?.addEventListener('ionViewWillUnload', () => callOf(page!).answer(), { once: true });
      });
      if (page) names.set(page, name);
      return page;
    });
  }

  /** Nothing when the user leaves the page before the other's code is there. */
  private async load(name: string): Promise<Type<unknown> | undefined> {
    const page = this.owner?.element.closest<HTMLElement>('ion-nav > .ion-page');
    const left = new AbortController();
    const leave = () => left.abort();
    page?.addEventListener('ionViewWillLeave', leave);
    const component = await this.modals.code.loadOrTell(name, left.signal);
    page?.removeEventListener('ionViewWillLeave', leave);
    return left.signal.aborted || this.hasLeft || (page && leaving.has(page)) ? undefined : component;
  }

  private async replaceFrom(index: number, name: string, params?: Params): Promise<void> {
    const page = await this.push(name, params);
    if (!page) return;
    const { pages } = await this.place();
    const count = pages.indexOf(page) - index;
    if (count < 1) return;
    callOf(pages[index]).answer(callOf(page).result);
    await this.nav.removeIndex(index, count);
  }

  private async setRoot(name: string, params?: Params): Promise<void> {
    const page = await this.modals.code.loadOrTell(name);
    if (!page) return;
    await this.nav.setRoot(page, params);
    const { pages } = await this.place();
    names.set(pages[0], name);
  }

  /** Ignores a second tap while a page opens. Calls from outside the stack, such as for a notification, still count. */
  private async alone<T>(open: () => Promise<T>): Promise<T | undefined> {
    const current = openings.get(this.nav);
    if (this.hasLeft || (this.owner && current && current !== this.ownOpening)) return undefined;
    const opening: { settled?: Promise<unknown> } = {};
    openings.set(this.nav, opening);
    try {
      const opened = open();
      opening.settled = opened.catch(() => undefined);
      return await opened;
    } finally {
      if (openings.get(this.nav) === opening) openings.delete(this.nav);
    }
  }
}

/** The stack that the injecting page stands in. */
export function injectPageStack<Result = undefined>(): PageStack<Result> {
  const host = inject(PageStackComponent, { optional: true });
  const owner = { destroyRef: inject(DestroyRef), element: inject<ElementRef<HTMLElement>>(ElementRef).nativeElement };
  return new PageStack(inject(IonNav), inject(Modals), host, owner);
}

/** Shows a page of the table as the first of a new stack: in a tab, or as the content of a modal. */
@Component({
  selector: 'app-page-stack',
  imports: [IonNav, IonSpinner],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `@if (root(); as root) {
      <ion-nav [root]="root" [rootParams]="params()" (ionNavDidChange)="changed()" />
    } @else if (loaded.error()) {
      <div class="centred">
        <div>
          <p class="notice">{{ notLoaded }}</p>
          <button type="button" class="link" (click)="loaded.reload()">Try Again</button>
        </div>
      </div>
    } @else {
      <div class="centred late"><ion-spinner name="crescent" aria-label="Loading" /></div>
    }`,
  styles: `
    .centred {
      text-align: center;
    }
    ion-spinner {
      width: 36px;
      height: 36px;
      color: var(--zuv-theme);
    }
    .late {
      animation: appear 0s 300ms backwards;
    }
    @keyframes appear {
      from {
        visibility: hidden;
      }
    }
  `,
  // A modal tells its content only, not the page in it.
  host: { '(ionViewDidEnter)': 'changed()', '(ionViewWillLeave)': "announce('Leave')" },
})
export class PageStackComponent {
  readonly name = input.required<PageName>();
  readonly params = input<Params>({});
  /** The page's class, where the caller has loaded it already. */
  readonly page = input<Type<unknown>>();

  private readonly modals = inject(Modals);
  private readonly release = inject(Release);
  protected readonly notLoaded = NOT_LOADED;
  protected readonly loaded = resource({
    params: () => (this.page() ? undefined : this.name()),
    loader: ({ params }) =>
      this.modals.code.load(params).catch((error) => {
        void this.release.offerReload();
        throw error;
      }),
  });
  protected readonly root = computed(() => this.page() ?? (this.loaded.hasValue() ? this.loaded.value() : undefined));

  constructor() {
    injectEvents().on('network:online', () => this.loaded.error() && this.loaded.reload());
    inject(DestroyRef).onDestroy(this.modals.add(this));
    effect(() => {
      const nav = this.navElement()?.nativeElement;
      if (nav) askBeforeSwipe(nav, () => this.now()?.goBack());
    });
  }

  private readonly nav = viewChild(IonNav);
  private readonly navElement = viewChild<IonNav, ElementRef<HTMLIonNavElement>>(IonNav, { read: ElementRef });
  readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private shown: () => void = () => undefined;
  private readonly firstShown = new Promise<void>((resolve) => (this.shown = resolve));

  async changed(): Promise<void> {
    this.shown();
    const page = (await this.nav()?.getActive())?.element;
    if (page) await takeFocus(page, this.element);
  }

  /** Set by the modal controller when the stack is a modal's content. */
  modal?: HTMLIonModalElement;

  get isModal(): boolean {
    return this.modal !== undefined;
  }

  /** For those outside the stack; settles when its first page is on screen. */
  async stack(): Promise<PageStack> {
    await this.firstShown;
    return this.now()!;
  }

  /** Undefined until the code of the first page has come. */
  now(): PageStack | undefined {
    const nav = this.nav();
    return nav && new PageStack(nav, this.modals, this);
  }

  /** Tells the page on top that it is shown or left, where the whole stack appears or goes. */
  async announce(change: 'Enter' | 'Leave'): Promise<void> {
    const element = (await this.nav()?.getActive())?.element;
    element?.dispatchEvent(new CustomEvent(`ionViewWill${change}`));
    element?.dispatchEvent(new CustomEvent(`ionViewDid${change}`));
  }

  async dismiss(result?: unknown): Promise<void> {
    const allowTaps = endTaps(this.modal);
    if (!(await this.modal?.dismiss(result))) allowTaps();
  }
}
