/** The catalog knows an item by the 11 digits that its bar code has without check digit and leading digits. */
export class UpcUtil {
  /** Whether the code is a UPC-A, an EAN-13 or a GTIN-14. */
  static shouldTrimUpc(code?: string | null): boolean {
    return /^\d{12,14}$/.test(code?.trim() ?? '');
  }

  static trimUpc(code: string): string {
    const trimmed = code.trim();
    return trimmed.length >= 12 && trimmed.length <= 14 ? trimmed.slice(-12, -1) : code;
  }
}
