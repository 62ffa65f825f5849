import type { WireReelField } from '../builder/reel-records';
import { inputTypeOf, labelOf, numbersBetween, problemsIn } from './fields';
import type { Values } from './fields';

const field = (more: Partial<WireReelField> = {}): WireReelField => ({ Name: 'run length', Type: 'Text', ...more });
const number = { InputType: 'Number', Minimum: '5 ft' };

it.each<[Partial<WireReelField>, Values[string], boolean]>([
  [{ Required: true }, null, false],
  [{ Required: true }, '', false],
  [{ Required: true, Type: 'Checkbox' }, null, false],
  [{ Required: true, Type: 'Checkbox' }, false, true],
  [number, '', true],
  [number, '4', false],
  [number, '5', true],
  [number, '12 m', false],
  [{ ...number, Minimum: 'none' }, '12 m', true],
  [{ MaxLength: '3' }, '1234', false],
  [{ Type: 'textarea' }, 'x'.repeat(256), false],
])('of %j, %j is right: %s', (more, runlength, isRight) => {
  expect(problemsIn([field(more)], { runlength }, 'single')).toEqual(isRight ? [] : ['runlength']);
});

it('lets the first or the last of several fields with one control rule', () => {
  const fields = [field({ Required: true }), field({ Name: 'run-length' })];
  expect(problemsIn(fields, { runlength: '' }, 'parallel')).toEqual(['runlength']);
  expect(problemsIn(fields, { runlength: '' }, 'single')).toEqual([]);
});

it.each<[Partial<WireReelField>, string, string]>([
  [{ Required: true, UnitOfMeasurement: 'Feet' }, 'Run Length (In Feet)', 'Run Length (in feet)'],
  [{ UnitOfMeasurement: 'Feet' }, 'Run Length (Optional)', 'run length (Optional)'],
  [{}, 'Run Length (Optional)', 'Run Length (Optional)'],
  [{ Required: true, Type: 'Color', Voltage: '480V' }, '480v', 'Run Length'],
  [{ Required: true, Type: 'Button', UnitOfMeasurement: 'AWG' }, 'Run Length (In Awg)', 'Run Length (In Awg)'],
])('labels %j "%s" or "%s"', (more, parallel, single) => {
  expect([labelOf(field(more), 'parallel'), labelOf(field(more), 'single')]).toEqual([parallel, single]);
});

it('brings up keys for numbers, and offers numbers only between two limits', () => {
  const types = (['parallel', 'single'] as const).map((kind) => inputTypeOf(field({ InputType: ' Number ' }), kind));
  expect(types).toEqual(['number', 'tel']);
  expect([numbersBetween('2', 4), numbersBetween(3, 3), numbersBetween(4, 2), numbersBetween('', 4)]).toEqual([
    [2, 3, 4],
    [3],
    [],
    [],
  ]);
});
