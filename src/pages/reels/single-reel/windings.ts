import { COLOR } from '../single-reel';
import type { Run } from '../single-reel';

/** Pixels from the top of the drawing: the core, and how much the runs have on each side of it. */
const CORE = { top: 43, bottom: 75 };
const SPACE = 42;
const STRANDS = 21;

/** The place of a run that counts from 1: each encloses those before it. */
export function outlineOf(number: number, count: number): { top: number; height: number } {
  const depth = (SPACE / count) * number;
  return { top: CORE.top - depth, height: CORE.bottom - CORE.top + 2 + 2 * depth };
}

/** Where the edges of the runs lie, seen after the run of this number; wires hide those below them. */
export function edgesOf(runs: readonly Run[], number: number): { top: number; isHidden: boolean }[] {
  return runs.flatMap((_, at) => {
    const depth = (SPACE / runs.length) * (at + 1);
    const isHidden = at + 1 === number || runs.slice(at, Math.max(at, number - 1)).some(({ isDrawn }) => isDrawn);
    return [CORE.top - depth, CORE.bottom + depth].map((top) => ({ top, isHidden }));
  });
}

/** The colours of what is seen side by side: the ground wire first, and all wires again and again. */
export function strandsOf({ wires, ground, isDrawn }: Run): string[] {
  if (!isDrawn || !wires?.length) return [];
  const colors = [...(ground ? [ground] : []), ...wires].map((wire) => String(wire[COLOR] ?? ''));
  return Array.from({ length: STRANDS }, (_, at) => colors[at % colors.length]);
}
