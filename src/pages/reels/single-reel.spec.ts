import type { SingleReelDefinition } from '../builder/reel-records';
import { changedRun, isComplete, newRun, prepared, requirementsOf, runsOf, storedReel } from './single-reel';
import type { Run } from './single-reel';
import { edgesOf, outlineOf, strandsOf } from './single-reel/windings';

const size = { Name: 'Wire Size', Type: 'Select', Required: true, Values: ['12', '10'] };
const color = { Name: 'Select Color', Type: 'Color', Values: [{ Name: 'Red', Color: 'D42A2A' }] };
const definition: SingleReelDefinition = prepared({
  RunFields: [
    { Name: 'Run Length', Type: 'Text', Required: true, UnitOfMeasurement: 'FT' },
    { Name: 'Phase/Circuit', Type: 'Text' },
  ],
  WireFields: [size, color],
  GroundWireFields: [size, color],
  minRuns: 1,
  maxRuns: 4,
  minWiresPerRun: 1,
  maxWiresPerRun: 4,
});
const wire = (WireSize: string | null, SelectColor: string | null = null) => ({ WireSize, SelectColor });
const filled = { RunLength: '40', PhaseCircuit: null };
const change = (run: Run, changes: Partial<Run>) => changedRun(run, changes, definition);

it('leads from the fields of a run to its wires, whose size can be that of the first', () => {
  const run = newRun(definition);
  expect([run.isFilledIn, requirementsOf(run, definition)]).toEqual([
    false,
    [{ name: 'Run Length (in ft)', isMet: false }],
  ]);
  const counted = change(change(run, { values: filled }), { wires: [wire('12'), wire(null)] });
  expect([counted.isFilledIn, isComplete(counted, definition)]).toEqual([true, false]);
  const copied = change(counted, { copiesSize: true });
  expect([copied.wires![1]['WireSize'], isComplete(copied, definition)]).toEqual(['12', true]);
  const emptied = change(copied, { wires: [], values: { RunLength: '' } });
  expect([emptied.copiesSize, emptied.isFilledIn]).toEqual([false, true]);
});

it('is stored and sent in one form, from which it can be edited again', () => {
  const run = change(newRun(definition), {
    values: filled,
    wires: [wire('12', 'd42a2a'), wire('10')],
    ground: wire('10'),
    copiesSize: true,
    isDrawn: true,
  });
  const bare = change(newRun(definition), { values: filled, wires: [] });
  const reel = storedReel({ id: 'r', reelName: 'House' }, [run, bare], definition);
  expect(Object.keys(reel)).toEqual(['reelName', 'runCount', 'id', 'runsValues', 'singleReelCategoryData']);
  expect(reel.singleReelCategoryData.RunFields![1]).toMatchObject({
    Name: 'Phase / Circuit',
    formDataName: 'PhaseCircuit',
  });
  expect(JSON.stringify(reel.runsValues[0])).toBe(
    '{"formData":{"RunLength":"40","PhaseCircuit":null},"runNumber":1,"empty":false,"editing":false,' +
      '"hasGroundWire":true,"hasCopiedWireSize":true,"completedSetup":true,"wireCount":2,"wires":[' +
      '{"formData":{"WireSize":"12","SelectColor":"d42a2a"},"wireNumberInReel":1,"empty":false,"isGroundWire":false,' +
      '"colorName":"Red","wireSizeCopiedToOthers":true},' +
      '{"formData":{"WireSize":"12","SelectColor":null},"wireNumberInReel":2,"empty":false,"isGroundWire":false,' +
      '"colorName":""}],"groundWire":{"formData":{"WireSize":"10","SelectColor":null},"wireNumberInReel":-1,' +
      '"empty":false,"isGroundWire":true,"colorName":""},"displayWires":true,"runFormCompletedOnce":true}',
  );
  expect(reel.runsValues[1]).not.toHaveProperty('displayWires');
  const restored = runsOf(JSON.parse(JSON.stringify(reel)), definition);
  expect(restored.map((each) => isComplete(each, definition))).toEqual([true, true]);
  expect(storedReel(reel, restored, definition)).toEqual(reel);
});

it('is drawn run around run, each with its wires again and again', () => {
  expect([1, 2, 3].map((number) => outlineOf(number, 3))).toEqual([
    { top: 29, height: 62 },
    { top: 15, height: 90 },
    { top: 1, height: 118 },
  ]);
  const drawn = change(newRun(definition), {
    wires: [wire('12', 'A'), wire('12', 'B')],
    ground: wire('12'),
    isDrawn: true,
  });
  expect(strandsOf(drawn).join()).toBe(Array(7).fill(',A,B').join());
  const runs = [drawn, newRun(definition), newRun(definition)];
  expect(edgesOf(runs, 2)).toEqual([
    { top: 29, isHidden: true },
    { top: 89, isHidden: true },
    { top: 15, isHidden: true },
    { top: 103, isHidden: true },
    { top: 1, isHidden: false },
    { top: 117, isHidden: false },
  ]);
});
