import { ampacityTable } from './ampacity-table';
import { conduitFillTable } from './conduit-fill-table';
import { ReferenceChoice } from './reference-table';

const { ampacity } = ampacityTable;
const { conduitFill, tradeSizeOrder, conduitTypeOrder, wireSizeOrder } = conduitFillTable;

describe('the ampacity table', () => {
  it('has a value for every choice', () => {
    const values = ampacityTable.conductorLocationOrder.flatMap((location) =>
      ampacityTable.temperatureOrder.flatMap((temperature) =>
        ampacityTable.sizeOrder.map((size) => ampacity[location][temperature][size]),
      ),
    );
    expect(values).toHaveLength(180);
    expect(values.filter((value) => value === '——')).toHaveLength(8);
    expect(values.filter((value) => /^\d+$/.test(value))).toHaveLength(172);
  });

  it.each([
    ['Raceway, Cable, Earth', '60°C', '18', '——'],
    ['Raceway, Cable, Earth', '90°C', '18', '14'],
    ['Raceway, Cable, Earth', '75°C', '10**', '35'],
    ['Raceway, Cable, Earth', '90°C', '2000', '750'],
    ['Free Air', '60°C', '14**', '25'],
    ['Free Air', '75°C', '4/0', '360'],
    ['Free Air', '90°C', '2000', '1560'],
  ])('%s, %s, %s: %s', (location, temperature, size, value) => {
    expect(ampacity[location][temperature][size]).toBe(value);
  });
});

describe('the conduit fill table', () => {
  const fill = (type: string, wire: string) => tradeSizeOrder.map((size) => Number(conduitFill[size][type][wire] ?? 0));

  it.each([
    ['EMT', '14', [12, 22, 35, 61, 84, 138, 241, 364, 476, 608]],
    ['GRC', '14', [13, 22, 36, 63, 85, 140, 200, 309, 412, 531]],
    ['EMT', '12', [9, 16, 26, 45, 61, 101, 176, 266, 347, 443]],
    ['EMT', '1/0', [1, 1, 1, 3, 4, 7, 12, 19, 25, 32]],
    ['EMT', '750', [0, 0, 0, 0, 1, 1, 1, 3, 4, 5]],
  ])('has the published values for %s, size %s', (type, wire, values) => {
    expect(fill(type, wire)).toEqual(values);
  });

  it.each([
    ['EMT', [12, 9, 5, 3, 2, 1, 1, 1, 1, 1]],
    ['IMC', [14, 10, 6, 3, 2, 1, 1, 1, 1, 1, 1]],
    ['GRC', [13, 9, 6, 3, 2, 1, 1, 1, 1, 1]],
  ])('has the published values for 1/2" %s', (type, values) => {
    expect(wireSizeOrder.flatMap((wire) => conduitFill['1/2'][type][wire] ?? []).map(Number)).toEqual(values);
  });

  it.each([
    ['IMC', '10', '2', 68],
    ['IMC', '4', '1 1/2', 10],
    ['IMC', '3/0', '3 1/2', 15],
    ['GRC', '2', '2 1/2', 16],
    ['GRC', '400', '2', 1],
    ['EMT', '600', '4', 6],
  ])('keeps to the safe side of rounding for %s, size %s at %s"', (type, wire, size, value) => {
    expect(conduitFill[size][type][wire]).toBe(String(value));
  });

  it('ends at the largest size that fits, and a larger conduit or a thinner wire never holds less', () => {
    const largest = conduitTypeOrder.map((type) =>
      tradeSizeOrder.map((size) => wireSizeOrder.filter((wire) => wire in conduitFill[size][type]).at(-1)),
    );
    const from1Half = Array(6).fill('750');
    expect(largest).toEqual([
      ['1/0', '4/0', '300', '700', ...from1Half],
      ['2/0', '4/0', '400', '750', ...from1Half],
      ['1/0', '4/0', '400', '700', ...from1Half],
    ]);

    const rows = conduitTypeOrder.map((type) => wireSizeOrder.map((wire) => fill(type, wire)));
    expect(rows.flat(2).filter((count) => count > 0)).toHaveLength(558);
    for (const table of rows) {
      for (const [wire, row] of table.entries()) {
        expect(row).toEqual(row.toSorted((a, b) => a - b));
        if (wire > 0) expect(row.every((count, size) => count <= table[wire - 1][size])).toBe(true);
      }
    }
  });
});

describe('ReferenceChoice', () => {
  it('offers sizes once both other choices are made, in either order, and clears the size when one changes', () => {
    const choice = new ReferenceChoice(conduitFill, wireSizeOrder);
    choice.second.set('EMT');
    expect(choice.sizes()).toEqual([]);

    choice.first.set('1/2');
    expect(choice.sizes()).toEqual(['14', '12', '10', '8', '6', '4', '3', '2', '1', '1/0']);
    expect(choice.result()).toBe('');
    choice.size.set('12');
    expect(choice.result()).toBe('9');

    choice.second.set('IMC');
    expect([choice.size(), choice.result(), choice.sizes().at(-1)]).toEqual(['', '', '2/0']);
    choice.size.set('12');
    choice.first.set('4');
    expect([choice.size(), choice.result()]).toEqual(['', '']);
  });
});
