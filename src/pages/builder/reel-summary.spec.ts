/*
 * Checks the texts that sum up stored wire reels: a heading for each wire, one line that joins the
 * short values, and a separate line for a long text. One test covers a parallel reel, whose cells
 * are listed by number; the other a single reel, where the values of the run come before those of
 * the wire.
 */
import type { StoredRun, StoredWire, WireReelField } from './reel-records';
import { parallelReelSummary, singleReelSummary } from './reel-summary';

/**
 * A wire without form data is an empty one, so the two cannot disagree in these tests.
 */
const wire = (
  wireNumberInReel: number,
  formData: StoredWire['formData'],
  more: Partial<StoredWire> = {},
): StoredWire => ({
  formData,
  wireNumberInReel,
  empty: !formData,
  isGroundWire: false,
  ...more,
});

it('tells what a parallel reel holds, cell by cell', () => {
  // The control's name is the raw name without its blank: Wire Size becomes WireSize, the key
  // under which the value is entered.
  const field = (rawName: string, textarea = false, UnitOfMeasurement?: string) => ({
    rawName,
    formControlName: rawName.replace(' ', ''),
    textarea,
    UnitOfMeasurement,
  });
  // Color holds six digits, but the summary shows the colorName beside them. The ticked PullHead
  // is told as Yes, and the voltage comes last although no field asks for it.
  const red = wire(
    1,
    { WireSize: '12', PullHead: true, Notes: 'spare', Color: 'FF0000' },
    { colorName: 'Red', voltage: '600' },
  );
  // The second cell is empty and still gets its heading, with no lines beneath it.
  const reel = { reelName: 'Reel', cellCount: 2, id: 'r', wireValues: [red, wire(2, null)] };
  const wireCategoryFields = [
    field('Wire Size', false, 'AWG'),
    field('Pull Head'),
    field('Notes', true),
    field('Color'),
  ];
  expect(parallelReelSummary({ ...reel, wireCategoryFields })).toEqual([
    {
      heading: 'WIRE 1',
      lines: ['Optional Ground: No, Wire Size: 12 AWG, Pull Head: Yes, Color: Red, Voltage: 600', 'Notes: spare'],
    },
    { heading: 'WIRE 2', lines: [] },
  ]);
});

it('tells what a single reel holds, with every property of the run', () => {
  const field = (Name: string, Type = 'Text', more: Partial<WireReelField> = {}) => ({ Name, Type, ...more });
  // The run has no value for Pull Head, which as a checkbox is told as No and not left out. The
  // key runNAME goes with the field run NAME, and the summary evens out its case to Run Name.
  const run: StoredRun = {
    formData: { runNAME: 'Roof', RunLength: '40', Remarks: 'Mark it' },
    runNumber: 1,
    empty: false,
    editing: false,
    hasGroundWire: true,
    hasCopiedWireSize: false,
    completedSetup: true,
    wireCount: 1,
    wires: [wire(1, { SelectColor: 'd42a2a', WireSize: '12' })],
    groundWire: wire(-1, null, { isGroundWire: true }),
  };
  // Feet is shortened to ft. The digits d42a2a find the color Red although the definition writes
  // them in capitals.
  const singleReelCategoryData = {
    RunFields: [
      field('run NAME'),
      field('Run Length', 'Text', { UnitOfMeasurement: 'Feet' }),
      field('Pull Head', 'Checkbox'),
      field('Remarks', 'textarea'),
    ],
    WireFields: [field('Wire Size'), field('Select Color', 'Color', { Values: [{ Name: 'Red', Color: 'D42A2A' }] })],
  };
  // The ground wire comes first and is headed without its number of -1; being empty, it does not
  // repeat the values of the run either.
  expect(
    singleReelSummary({ reelName: 'Reel', runCount: 1, id: 'r', runsValues: [run], singleReelCategoryData }),
  ).toEqual([
    { heading: 'RUN 1 - GROUND WIRE', lines: [] },
    {
      heading: 'RUN 1 - WIRE 1',
      lines: [
        'Run Name: Roof, Run Length: 40 ft, Pull Head: No, Optional Ground: No, Wire Size: 12, Color: Red',
        'Remarks: Mark it',
      ],
    },
  ]);
});
