/*
 * Reshapes the builder's reply into one list of categories and finds the reel category in such a
 * list. Both functions give out a deep copy of that category, so changing it leaves their input as
 * it was.
 */
import type { ProductBuilderData, SObject } from './general-data';
import { StringUtil } from './string-util';

/** Puts the wire reels, which come apart, among the categories; colour fields offer their colours as choices. */
export function reshapeBuilderData(reply: SObject): ProductBuilderData {
  const { WireReelCategory, ...data } = reply;
  // The loop below overwrites Values, which must not reach the reply.
  const wireReels = structuredClone(WireReelCategory);
  const { RunFields, WireFields, GroundWireFields } = wireReels.SingleReel;
  const groups: SObject[][] = wireReels.ParallelReel.Groups.map((group: SObject) => group['Fields']);
  for (const field of [...groups, RunFields, WireFields, GroundWireFields].flatMap((fields) => [...fields]))
    if (field.ColorValues) field.Values = field.ColorValues;
  // The reels come last, and WireReelCategory is no longer a member of its own.
  return { ...data, Categories: [...data['Categories'], wireReels] };
}

export function findWireReelCategory(data: ProductBuilderData): SObject | undefined {
  const category = data.Categories.find(({ Name }) => StringUtil.lowercaseEquals(Name, 'Wire Reels'));
  return category && structuredClone(category);
}
