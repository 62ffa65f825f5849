import type { DestroyRef } from '@angular/core';
import type { IonNav } from '@ionic/angular';
import { PageStack } from './page-stack';
import type { StackFrame } from './page-stack';

/** The parts of Ionic's stack that are used here, without its transitions. */
class Nav {
  readonly element = document.createElement('ion-nav');

  getByIndex = async (index: number) => ({ element: this.element.children[index] });
  getActive = async () => ({ element: this.element.lastElementChild });

  async push(name: string, _params: unknown, _options: unknown, done: (...args: unknown[]) => void): Promise<void> {
    const element = document.createElement('div');
    element.className = 'ion-page';
    element.id = name;
    this.element.append(element);
    done(true, true, { element });
  }

  async removeIndex(start: number, count = 1): Promise<void> {
    for (const page of [...this.element.children].slice(start, start + count)) {
      page.dispatchEvent(new Event('ionViewWillUnload'));
      page.remove();
    }
  }

  popTo = (index: number) => this.removeIndex(index + 1, Infinity);
  popToRoot = () => this.popTo(0);
}

/** Opens the pages one from another; `answers` holds what each one's call settled with. */
async function openAll(...names: string[]) {
  const nav = new Nav();
  const frame = { modals: { code: { loadOrTell: async (name: string) => name } } } as unknown as StackFrame;
  const answers: unknown[] = [];
  const top = () => {
    const element = nav.element.lastElementChild as HTMLElement;
    const destroyRef = {
      get destroyed() {
        return !element.isConnected && !nav.element.contains(element);
      },
      onDestroy: () => () => undefined,
    } as Partial<DestroyRef> as DestroyRef;
    return new PageStack(nav as unknown as IonNav, frame, element && { destroyRef, element });
  };
  for (const [index, name] of names.entries()) {
    void top()
      .open(name as 'HomePage')
      .then((answer) => (answers[index] = answer));
    await vi.waitFor(() => expect(nav.element.lastElementChild?.id).toBe(name));
    await new Promise((opened) => setTimeout(opened));
  }
  const pages = () => [...nav.element.children].map(({ id }) => id).join(' ');
  /** The top page's way out begins; it stays in the stack until the animation ends. */
  const leave = () => nav.element.lastElementChild?.dispatchEvent(new Event('ionViewWillLeave'));
  return { top, pages, answers, leave };
}

const list = 'List' as 'HomePage';

it.each<[string, (stack: PageStack) => Promise<unknown>, string, unknown[]]>([
  ['close', (stack) => stack.close('now'), 'More List List', [, , 'later', 'now']],
  ['closeTo', (stack) => stack.closeTo(list, 'now'), 'More List List', [, , 'later', 'now']],
  ['replaceTop', (stack) => stack.replaceTop('HomePage'), 'More List List HomePage', [, , , 'later']],
  ['replaceAboveFirst', (stack) => stack.replaceAboveFirst('HomePage'), 'More HomePage', [, 'later']],
  ['leadBackTo', (stack) => stack.leadBackTo(list), 'More List Edit', [, , 'later']],
])('%s leaves the right pages, and each gets the answer of the one above it', async (_, act, left, answered) => {
  const { top, pages, answers } = await openAll('More', 'List', 'List', 'Edit');
  await act(top());
  expect(pages()).toBe(left);
  await top().close('later');
  await new Promise((told) => setTimeout(told));
  expect([...answers]).toEqual([...answered, ...Array(answers.length - answered.length)]);
});

it('opens nothing above the page below when the user goes back while the code loads', async () => {
  const { top, pages, leave } = await openAll('More', 'List');
  const opened = top().open('HomePage');
  leave();
  await opened;
  expect(pages()).toBe('More List');
});

it('asks the pages that the user wants to leave; a page that closes itself is not asked', async () => {
  const { top, pages } = await openAll('More', 'List');
  let isSure = false;
  const asked = vi.fn(async () => isSure);
  top().askBeforeLeaving(() => true, asked);
  void top().open('Edit' as 'HomePage');
  await vi.waitFor(() => expect(pages()).toBe('More List Edit'));
  await new Promise((opened) => setTimeout(opened));
  top().askBeforeLeaving(() => true, asked);
  await Promise.all([top().goBack(), top().goBack()]);
  await top().goBack('first');
  expect([pages(), asked.mock.calls.length]).toEqual(['More List Edit', 2]);
  isSure = true;
  expect(await top().mayGoBack('first')).toBe(true);
  expect(asked).toHaveBeenCalledTimes(3); // once for both pages
  await top().goBack();
  await vi.waitFor(() => expect(pages()).toBe('More List'));

  top().takeOverBack(() => top().closeToRoot());
  await top().goBack();
  expect(pages()).toBe('More');
});

it('asks no page that is closing already', async () => {
  const { top } = await openAll('More', 'List', 'Edit');
  const asked = vi.fn(async () => false);
  top().askBeforeLeaving(() => true, asked);
  const sliding = vi.spyOn(Nav.prototype, 'removeIndex').mockReturnValue(new Promise(() => undefined));
  void top().close();
  await vi.waitFor(() => expect(sliding).toHaveBeenCalled());
  expect([await top().mayGoBack('first'), asked.mock.calls]).toEqual([true, []]);
  sliding.mockRestore();
});

it.each([
  ['List', 'More List', [undefined], [, , 'done']],
  ['Edit', 'More List Edit', ['done'], []],
  ['None', 'More List Edit', undefined, []],
])(
  'closeTo %s leads out of a modal to the page below it, if it is there',
  async (name, left, dismissedWith, answered) => {
    const { top, pages, answers } = await openAll('More', 'List', 'Edit');
    const dismiss = vi.fn<(result: unknown) => Promise<void>>();
    const frame = { isModal: true, name: () => 'Hub', dismiss, modals: { below: () => ({ now: top }) } };
    const modal = new PageStack(new Nav() as unknown as IonNav, frame as unknown as StackFrame);
    expect(await modal.closeTo(name as 'HomePage', 'done')).toBe(!!dismissedWith);
    expect([pages(), answers, dismiss.mock.calls[0]]).toEqual([left, answered, dismissedWith]);
  },
);
