/*
 * Drives the number selector through a small host component, as a page would. `show` renders the
 * host with the given inputs and returns `act`, which performs one user action and gives back what
 * the field then holds, and `change`, which replaces the inputs later. The host gathers what the
 * selector emits in `reported`, so a test can check both what the user sees and what the owner is
 * told.
 */
import { Component, provideZonelessChangeDetection, signal, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NumberSelectorComponent } from './number-selector.component';

/**
 * Short names for the selector's inputs, bound in the template below. The values are `unknown`
 * because the selector also takes numbers as text, such as a step of '1'.
 */
type Inputs = Partial<Record<'start' | 'min' | 'max' | 'step' | 'type' | 'keep' | 'wraps', unknown>>;

@Component({
  imports: [NumberSelectorComponent],
  template: `{{ reported() }}
    <number-selector
      [vmiType]="$any(inputs().type)"
      [noMinReset]="inputs().keep"
      [wraps]="inputs().wraps"
      [defaultQuantity]="inputs().start"
      [minOrderQuantity]="inputs().min"
      [maxOrderQuantity]="inputs().max"
      [multiples]="inputs().step"
      (quantityChange)="reported.set([...reported(), $event])"
    />`,
})
class Host {
  readonly inputs = signal<Inputs>({});
  /**
   * Holds the reports in order. The quantity shown at first is not among them, since the selector
   * reports only later changes.
   */
  readonly reported = signal<unknown[]>([]);
  readonly selector = viewChild.required(NumberSelectorComponent);
}

async function show(inputs: Inputs) {
  TestBed.configureTestingModule({ providers: [provideZonelessChangeDetection()] });
  const fixture = TestBed.createComponent(Host);
  const host = fixture.componentInstance;
  host.inputs.set(inputs);
  // The inputs are set before the first rendering, so the selector gets them all in its first
  // `ngOnChanges`.
  await fixture.whenStable();
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  // Relies on the minus button coming before the plus button in the selector's template.
  const [minus, plus]: HTMLButtonElement[] = fixture.nativeElement.querySelectorAll('button');
  const steps: Record<string, () => void> = {
    '-': () => minus.click(),
    '+': () => plus.click(),
    leave: () => field.dispatchEvent(new Event('blur')),
  };
  return {
    host,
    field,
    change: async (changed: Inputs) => {
      host.inputs.set(changed);
      await fixture.whenStable();
    },
    /** Presses a button, leaves the field, or types a text. */
    act: async (action: string) => {
      if (steps[action]) steps[action]();
      else {
        // "type:" alone empties the field. Setting the value fires no event, so the input event
        // has to be sent by hand.
        field.value = action.replace('type:', '');
        field.dispatchEvent(new Event('input'));
      }
      await fixture.whenStable();
      return field.value;
    },
  };
}

/**
 * With a maximum of 5, minus at 0 leads to 5 and plus at 5 leads back to 0.
 */
const share = (max: number) => ({ wraps: true, keep: true, start: 0, min: 0, max });
/**
 * `keep` is needed for the minimum of 0; without it the selector would stay at its own minimum of
 * 1.
 */
const cycleCount = { type: 'cyclecount', keep: true, min: 0, step: '1' };

// The columns are the name, the inputs, the text shown first, the actions with the text after
// each, and all reports. With a start of 8, a step of 4 and a maximum of 10, plus gives 12, cut to
// 10; the second plus changes nothing and reports nothing, which leaves [10].
it.each<[string, Inputs, string, [action: string, shown: string][], unknown[]]>([
  ['steps by the multiple', { min: 5, step: 5 }, '5', [['+', '10'], ['-', '5'], ['-', '5']], [10, 5]], // prettier-ignore
  ['snaps to the minimum', { min: 3, step: 5 }, '3', [['+', '8'], ['-', '3']], [8, 3]], // prettier-ignore
  ['snaps to the maximum', { start: 8, max: 10, step: 4 }, '8', [['+', '10'], ['+', '10']], [10]], // prettier-ignore
  ['keeps a given quantity below the minimum until a press', { start: 2, min: 5 }, '2', [['+', '5']], [5]],
  ['has no minimum or step of 0', { min: 0, step: 0 }, '1', [['-', '1'], ['+', '2']], [2]], // prettier-ignore
  ['goes back to the minimum when left empty', { min: 4 }, '4', [['type:', ''], ['leave', '4']], ['', 4]], // prettier-ignore
  ['keeps an empty or zero quantity on request', { start: '0', keep: 'true' }, '0', [['leave', '0'], ['-', '1']], [1]], // prettier-ignore
  ['reads 1,000 as a thousand', { min: 1 }, '1', [['type:1,', '1,'], ['type:1,000', '1,000'], ['leave', '1000']], [NaN, 1000]], // prettier-ignore
  ['keeps what is no quantity, and orders nothing', { min: 1 }, '1', [['type:12.7', '12.7'], ['leave', '12.7'], ['+', '1']], [NaN, 1]], // prettier-ignore
  ['takes no sign for a quantity', cycleCount, '', [['type:-1', '-1'], ['leave', '-1']], [NaN]], // prettier-ignore
  ['counts an uncounted line', cycleCount, '', [['-', ''], ['+', '0'], ['+', '1']], [-1, 0, 1]], // prettier-ignore
  ['leads on at the other end of a share', share(5), '0', [['-', '5'], ['+', '0'], ['type:4', '4'], ['+', '5']], [5, 0, 4, 5]], // prettier-ignore
  ['takes a share out of what is typed', share(50), '0', [['type:12', '12'], ['type:12.5', '12.5'], ['leave', '12.5'], ['type:1,5', '1,5'], ['leave', '1,5'], ['type:-3', '-3'], ['leave', '3'], ['type:99a', '50'], ['type:99', '50'], ['type:', ''], ['leave', '0']], [12, NaN, 3, 50, '', 0]], // prettier-ignore
  [
    'has no share of nothing',
    share(0),
    '0',
    [
      ['+', '0'],
      ['-', '0'],
    ],
    [],
  ],
  ['takes a count back', { ...cycleCount, start: 1 }, '1', [['-', '0'], ['-', ''], ['-', '']], [0, '', -1, -1]], // prettier-ignore
])('%s', async (_, inputs, first, actions, reported) => {
  const { host, field, act } = await show(inputs);
  expect(field.value).toBe(first);
  // One at a time, since each action builds on the quantity that the last one left.
  for (const [action, shown] of actions) expect(await act(action), action).toBe(shown);
  expect(host.reported()).toEqual(reported);
});

it('follows inputs that come later, but for what the user chose', async () => {
  const { host, field, change, act } = await show({ start: 0 });
  expect(field.value).toBe('1');
  // The start of 0 was replaced by the minimum of 1, which is no choice of the user's, so the new
  // minimum of 6 takes its place and is reported.
  await change({ start: 0, min: 6, step: 6 });
  expect([field.value, host.selector().totalProduct()]).toEqual(['6', 6]);
  await act('+');
  // 12 came from a press, so another minimum leaves it alone, though 12 is not 7 plus a multiple
  // of 6.
  await change({ start: 0, min: 7, step: 6 });
  expect(field.value).toBe('12');
  // A changed start does replace what the user chose.
  await change({ start: 18, min: 7, step: 6 });
  expect([field.value, host.reported()]).toEqual(['18', [6, 12, 18]]);
});
