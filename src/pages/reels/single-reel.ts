import { StringUtil } from '../../models/string-util';
import type {
  SingleReelDefinition,
  StoredRun,
  StoredSingleReel,
  StoredWire,
  WireReelField,
} from '../builder/reel-records';
import { controlOf, nameWithUnit, problemsIn, valuesOf } from './fields';
import type { Values } from './fields';

export const COLOR = 'SelectColor';
export const SIZE = 'WireSize';

/** A run as it is edited; what else is stored of it follows from this. */
export interface Run {
  /** Stays the same wherever the run is moved. */
  readonly key: string;
  readonly values: Values;
  /** Its required fields have all been right at one time: wires can be chosen. */
  readonly isFilledIn: boolean;
  /** Nothing before their number has been chosen. */
  readonly wires?: readonly Values[];
  readonly ground?: Values;
  /** All wires have the size of the first. */
  readonly copiesSize: boolean;
  /** The drawing shows its wires. */
  readonly isDrawn: boolean;
}

/** As the fields are shown, and with the names of their controls, which are kept with a reel. */
export function prepared(definition: SingleReelDefinition): SingleReelDefinition {
  const named = (fields: WireReelField[]) => fields.map((field) => ({ ...field, formDataName: controlOf(field) }));
  const spaced = (name: string) => (name.includes('/') ? name.replace(/\//g, ' / ').replace(/\s{2,}/g, ' ') : name);
  return {
    ...definition,
    RunFields: named(definition.RunFields).map((field) => ({ ...field, Name: spaced(field.Name) })),
    WireFields: named(definition.WireFields),
    GroundWireFields: named(definition.GroundWireFields),
  };
}

export function newRun(definition: SingleReelDefinition, key: string = crypto.randomUUID()): Run {
  const values = valuesOf(definition.RunFields);
  return changedRun({ key, values, isFilledIn: false, copiesSize: false, isDrawn: false }, {}, definition);
}

/** With all that follows from the change. */
export function changedRun(run: Run, change: Partial<Run>, definition: SingleReelDefinition): Run {
  const changed = { ...run, ...change };
  const size = changed.wires?.[0]?.[SIZE];
  const copiesSize = changed.copiesSize && !!changed.wires?.length;
  return {
    ...changed,
    copiesSize,
    isFilledIn: changed.isFilledIn || requirementsOf(changed, definition).every(({ isMet }) => isMet),
    wires: copiesSize ? changed.wires?.map((wire) => ({ ...wire, [SIZE]: size ?? null })) : changed.wires,
  };
}

/** What a run needs before its wires can be chosen. */
export function requirementsOf(
  { values }: Run,
  { RunFields }: SingleReelDefinition,
): { name: string; isMet: boolean }[] {
  const wrong = problemsIn(RunFields, values, 'single');
  const required = new Map(RunFields.map((field) => [controlOf(field), field]));
  return [...required]
    .filter(([, { Required }]) => Required)
    .map(([control, field]) => ({ name: nameWithUnit(field), isMet: !wrong.includes(control) }));
}

export function isComplete(run: Run, { RunFields, WireFields, GroundWireFields }: SingleReelDefinition): boolean {
  const isRight = (fields: WireReelField[], values: Values) => !problemsIn(fields, values, 'single').length;
  return (
    isRight(RunFields, run.values) &&
    !!run.wires?.every((wire) => isRight(WireFields, wire)) &&
    (!run.ground || isRight(GroundWireFields, run.ground))
  );
}

export function isUntouched({ values, wires = [], ground = {} }: Run): boolean {
  const entered = [values, ...wires, ground].flatMap((each) => Object.values(each));
  return entered.every((value) => !String(value ?? '').trim());
}

export function colorNameOf(fields: readonly WireReelField[], values: Values): string {
  const { Values: colors = [] } = fields.find(({ Name }) => StringUtil.lowercaseEquals(Name, 'Select Color')) ?? {};
  const color = colors.find(
    (each) => typeof each === 'object' && StringUtil.lowercaseEquals(each.Color, values[COLOR]),
  );
  return typeof color === 'object' ? color.Name : '';
}

export function storedReel(
  { id, reelName }: Pick<StoredSingleReel, 'id' | 'reelName'>,
  runs: readonly Run[],
  definition: SingleReelDefinition,
): StoredSingleReel {
  return {
    reelName,
    runCount: runs.length,
    id,
    runsValues: runs.map((run, at) => storedRun(run, at + 1, definition)),
    singleReelCategoryData: definition,
  };
}

function storedRun(run: Run, runNumber: number, { WireFields, GroundWireFields }: SingleReelDefinition): StoredRun {
  const { values, wires = [], ground, copiesSize } = run;
  const wire = (formData: Values, at: number): StoredWire => ({
    formData,
    wireNumberInReel: at + 1,
    empty: false,
    isGroundWire: false,
    colorName: colorNameOf(WireFields, formData),
    ...(copiesSize && at === 0 && { wireSizeCopiedToOthers: true }),
  });
  return {
    formData: values,
    runNumber,
    empty: !wires.length,
    editing: false,
    hasGroundWire: !!ground,
    hasCopiedWireSize: copiesSize,
    completedSetup: !!run.wires,
    wireCount: wires.length,
    wires: wires.map(wire),
    ...(ground && {
      groundWire: {
        formData: ground,
        wireNumberInReel: -1,
        empty: false,
        isGroundWire: true,
        colorName: colorNameOf(GroundWireFields, ground),
      },
    }),
    ...(run.isDrawn && { displayWires: true }),
    runFormCompletedOnce: run.isFilledIn,
  };
}

/** What the definition no longer asks is left out. */
export function runsOf({ runsValues }: StoredSingleReel, definition: SingleReelDefinition): Run[] {
  const { RunFields, WireFields, GroundWireFields } = definition;
  return runsValues.map((run) => {
    const stored: Run = {
      key: crypto.randomUUID(),
      values: valuesOf(RunFields, run.formData),
      isFilledIn: !!run.runFormCompletedOnce,
      wires: run.completedSetup ? run.wires.map(({ formData }) => valuesOf(WireFields, formData)) : undefined,
      ground: run.hasGroundWire ? valuesOf(GroundWireFields, run.groundWire?.formData) : undefined,
      copiesSize: run.hasCopiedWireSize,
      isDrawn: !!run.displayWires,
    };
    return changedRun(stored, {}, definition);
  });
}
