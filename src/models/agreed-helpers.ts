/*
 * Helpers that the client is agreed to offer, though none of its pages needs them at present: whoever adds a page can
 * count on them. Those that belong to a subject stand with it, such as in `StringUtil`.
 */

export class MapUtil {
  static mapToObject<V>(map?: ReadonlyMap<string, V> | null): Record<string, V> {
    return Object.fromEntries(map ?? []);
  }

  static objectToMap<V>(object: Record<string, V>): Map<string, V> {
    return new Map(Object.entries(object));
  }
}

export enum ScrollIndicatorDirection {
  Up,
  Down,
  Left,
  Right,
}

export enum ScrollIndicatorOrientation {
  Horizontal,
  Vertical,
}

/** The VMI pages that later pages return to. */
export enum VmiPageName {
  VmiManagerLandingPage = 'VmiManagerLandingPage',
  VmiLandingPage = 'VmiLandingPage',
  VmiOrderMethodSelectPage = 'VmiOrderMethodSelectPage',
  VmiToolManagerLandingPage = 'VmiToolManagerLandingPage',
  VmiOfflineOrdersPage = 'VmiOfflineOrdersPage',
}
