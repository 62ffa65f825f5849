import type { Values } from '../reels/fields';

/*
 * Wire reels as the device keeps them and the organisation gets them: members and their order are fixed, and what has no
 * value is left out.
 */

export interface StoredWire {
  /** The entered values by the names of their controls; none in an empty cell. */
  formData?: Values | null;
  /** Counts from 1: the cell of a parallel reel, or the wire of a run. */
  wireNumberInReel: number;
  empty: boolean;
  isGroundWire: boolean;
  colorName?: string;
  voltage?: string;
  wireSizeCopiedToOthers?: boolean;
}

export interface StoredWireField {
  rawName: string;
  formControlName: string;
  textarea: boolean;
  UnitOfMeasurement?: string;
}

export interface StoredParallelReel {
  reelName: string;
  cellCount: number;
  id: string;
  wireValues: StoredWire[];
  wireCategoryFields: StoredWireField[];
}

export interface StoredRun {
  formData?: Values | null;
  runNumber: number;
  empty: boolean;
  editing: boolean;
  hasGroundWire: boolean;
  hasCopiedWireSize: boolean;
  completedSetup: boolean;
  wireCount: number;
  wires: StoredWire[];
  groundWire?: StoredWire;
  displayWires?: boolean;
  runFormCompletedOnce?: boolean;
}

/** What the organisation asks about a wire or a run. */
export interface WireReelField {
  Name: string;
  Type: string;
  InputType?: string;
  Required?: boolean;
  Minimum?: number | string;
  MaxLength?: number | string;
  UnitOfMeasurement?: string;
  /** Texts, or for a colour its name and its six digits. */
  Values?: (string | { Name: string; Color: string })[];
  Voltage?: string;
  /** The name of its control, in a definition that is kept with a reel. */
  formDataName?: string;
}

export interface ParallelReelDefinition {
  IsParallelReel?: boolean;
  minCells?: number | string;
  maxCells?: number | string;
  Groups: { Name: string; SubName?: string; Fields: WireReelField[] }[];
}

export interface SingleReelDefinition {
  RunFields: WireReelField[];
  WireFields: WireReelField[];
  GroundWireFields: WireReelField[];
  minRuns?: number | string;
  maxRuns?: number | string;
  minWiresPerRun?: number | string;
  maxWiresPerRun?: number | string;
}

/** The builder's category of its own kind. */
export interface WireReelCategory {
  Name: string;
  Image?: string;
  ParallelReel: ParallelReelDefinition;
  SingleReel: SingleReelDefinition;
}

export interface StoredSingleReel {
  reelName: string;
  runCount: number;
  id: string;
  runsValues: StoredRun[];
  /** The definition when the reel was saved. */
  singleReelCategoryData: Partial<SingleReelDefinition>;
}

export interface StoredReels {
  parallel: StoredParallelReel;
  single: StoredSingleReel;
}
export type ReelKind = keyof StoredReels;
