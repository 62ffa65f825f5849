/**
 * Converts between string-keyed maps and plain objects; a missing map gives an empty object.
 */
export class MapUtil {
  static mapToObject<V>(map?: ReadonlyMap<string, V> | null): Record<string, V> {
    return Object.fromEntries(map ?? []);
  }

  static objectToMap<V>(object: Record<string, V>): Map<string, V> {
    return new Map(Object.entries(object));
  }
}
