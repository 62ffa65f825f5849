export class EmailUtil {
  /** Addresses separated by commas or semicolons, as a phrase: "a, b, and c". */
  static formatEmailsCsv(emails?: string | null): string {
    const addresses = (emails ?? '').split(/[,;]/).flatMap((address) => address.trim() || []);
    const last = addresses.pop() ?? '';
    if (addresses.length < 2) return [...addresses, last].join(' and ');
    return `${addresses.join(', ')}, and ${last}`;
  }
}
