import { StringUtil } from '../../models/string-util';
import type {
  ParallelReelDefinition,
  StoredParallelReel,
  StoredWire,
  StoredWireField,
  WireReelField,
} from '../builder/reel-records';
import { controlOf } from './fields';
import type { Values } from './fields';

/** The control that makes a cell's wire the reel's ground wire. */
export const GROUND = 'setAsGroundWire';
export const COLOR = 'Color';

export const fieldsOf = ({ Groups }: ParallelReelDefinition): WireReelField[] => Groups.flatMap(({ Fields }) => Fields);

export function newParallelReel(
  reelName: string,
  cellCount: number,
  definition: ParallelReelDefinition,
): StoredParallelReel {
  return {
    reelName,
    cellCount,
    id: crypto.randomUUID(),
    wireValues: Array.from({ length: cellCount }, (_, at) => emptyCell(at + 1)),
    wireCategoryFields: wireFieldsOf(definition),
  };
}

function emptyCell(wireNumberInReel: number): StoredWire {
  return { formData: null, wireNumberInReel, empty: true, isGroundWire: false };
}

/** Several fields can have one name, such as the colours of each voltage. */
export function wireFieldsOf(definition: ParallelReelDefinition): StoredWireField[] {
  const fields = fieldsOf(definition);
  const isFirst = (field: WireReelField, at: number) =>
    fields.findIndex(({ Name }) => StringUtil.lowercaseEquals(Name, field.Name)) === at;
  return fields.filter(isFirst).map((field) => ({
    rawName: field.Name,
    formControlName: controlOf(field),
    textarea: StringUtil.lowercaseEquals(field.Type, 'textarea'),
    UnitOfMeasurement: field.UnitOfMeasurement,
  }));
}

/** Cells are numbered as they stand. */
export function withCells(reel: StoredParallelReel, cells: readonly StoredWire[]): StoredParallelReel {
  const wireValues = cells.map((wire, at) => ({ ...wire, wireNumberInReel: at + 1 }));
  return { ...reel, cellCount: cells.length, wireValues };
}

/** One colour can be offered for several voltages: the one tapped counts. */
export function filledCell(
  wireNumberInReel: number,
  formData: Values,
  definition: ParallelReelDefinition,
  tappedVoltage?: string,
): StoredWire {
  const offers = definition.Groups.filter(({ Name }) => StringUtil.lowercaseEquals(Name, COLOR))
    .flatMap(({ Fields }) => Fields)
    .flatMap(({ Voltage, Values = [] }) => Values.map((color) => ({ color, voltage: Voltage })))
    .filter(({ color }) => typeof color === 'object' && StringUtil.lowercaseEquals(color.Color, formData[COLOR]));
  const offer = offers.find(({ voltage }) => voltage === tappedVoltage) ?? offers.at(-1);
  const color = typeof offer?.color === 'object' ? { colorName: offer.color.Name, voltage: offer.voltage } : {};
  return { formData, wireNumberInReel, empty: false, isGroundWire: false, ...color };
}

/** A reel has one ground wire at most. */
export function mayBeGround(cells: readonly StoredWire[], cell: number): boolean {
  return !cells.some((wire) => wire.wireNumberInReel !== cell && !wire.empty && wire.formData?.[GROUND]);
}
