export class JsonUtil {
  /** Some replies are JSON texts inside a JSON text; both forms are read. */
  static parseJson<T>(text: string): T {
    const value = JSON.parse(text);
    return typeof value === 'string' ? JSON.parse(value) : value;
  }

  static removeIllegalJsonCharacters(text: string): string {
    return text.replace(/[^A-Za-z0-9]/g, '');
  }

  /** A deep copy; null for an empty value (zero and the empty text included). */
  static jsonCopy<T>(value: T): NonNullable<T> | null {
    return value ? JSON.parse(JSON.stringify(value)) : null;
  }
}
