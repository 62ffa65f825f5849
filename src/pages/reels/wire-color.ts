import { StringUtil } from '../../models/string-util';
import type { StoredWire } from '../builder/reel-records';

/** Six hexadecimal digits, or nothing: single reels keep the colour under another name. */
export function colorCodeOf({ formData, empty }: Pick<StoredWire, 'formData' | 'empty'>): string {
  const codes = empty ? [] : [formData?.['SelectColor'], formData?.['Color']];
  return codes.find(StringUtil.isNotBlank) ?? '';
}
