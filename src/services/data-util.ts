import { Capacitor } from '@capacitor/core';
import { StringUtil } from '../models/string-util';

/** Addresses that an image element can load. Angular accepts them in images without being told to trust them. */
export class DataUtil {
  /** Image data as the backend sends it; without a type it is an address already. */
  static getSanitizedImgData(data: string | null | undefined, mimeType?: string | null): string | null {
    if (!data) return null;
    return mimeType ? `data:${mimeType};base64,${data}` : data;
  }

  static getSanitizedFileUrl(path: string | null | undefined): string | null {
    return StringUtil.isNotBlank(path) ? Capacitor.convertFileSrc(path) : null;
  }
}
