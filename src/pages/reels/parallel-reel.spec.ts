import type { ParallelReelDefinition } from '../builder/reel-records';
import { filledCell, mayBeGround, newParallelReel, withCells } from './parallel-reel';

const green = { Name: 'Green', Color: '1E8A44' };
const color = { Name: 'Color', Type: 'Color', Values: [green] };
const definition: ParallelReelDefinition = {
  IsParallelReel: true,
  minCells: 1,
  maxCells: 5,
  Groups: [
    { Name: 'Wire', Fields: [{ Name: 'Wire Size', Type: 'Select', UnitOfMeasurement: 'AWG' }] },
    {
      Name: 'Color',
      Fields: [
        { ...color, Voltage: '208V' },
        { ...color, Voltage: '480V' },
      ],
    },
  ],
};

it('is stored and sent in one form, in which cells are numbered as they stand', () => {
  const reel = newParallelReel('Roof', 3, definition);
  const wire = filledCell(3, { WireSize: '12', Color: '1e8a44', setAsGroundWire: true }, definition, '208V');
  const { id, ...changed } = withCells(reel, [reel.wireValues[0], wire]);
  expect(id).toMatch(/^[0-9a-f-]{36}$/);
  expect(Object.keys(reel)).toEqual(['reelName', 'cellCount', 'id', 'wireValues', 'wireCategoryFields']);
  expect(JSON.stringify(changed)).toBe(
    '{"reelName":"Roof","cellCount":2,"wireValues":[' +
      '{"formData":null,"wireNumberInReel":1,"empty":true,"isGroundWire":false},' +
      '{"formData":{"WireSize":"12","Color":"1e8a44","setAsGroundWire":true},"wireNumberInReel":2,"empty":false,' +
      '"isGroundWire":false,"colorName":"Green","voltage":"208V"}],"wireCategoryFields":[' +
      '{"rawName":"Wire Size","formControlName":"WireSize","textarea":false,"UnitOfMeasurement":"AWG"},' +
      '{"rawName":"Color","formControlName":"Color","textarea":false}]}',
  );
  expect([1, 2, 3].map((cell) => mayBeGround(changed.wireValues, cell))).toEqual([false, true, false]);
});
