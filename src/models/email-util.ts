export class EmailUtil {
  /** The addresses typed, without blanks; where only a blank or a new line parts two of them, a comma does. */
  static compactEmails(text: string): string {
    return text
      .trim()
      .replace(/\s*([,;])\s*/g, '$1')
      .replace(/\s+/g, ',');
  }

  /** Addresses separated by commas or semicolons, as a phrase: "a, b, and c". */
  static formatEmailsCsv(emails?: string | null): string {
    const addresses = (emails ?? '').split(/[,;]/).flatMap((address) => address.trim() || []);
    const last = addresses.pop() ?? '';
    if (addresses.length < 2) return [...addresses, last].join(' and ');
    return `${addresses.join(', ')}, and ${last}`;
  }
}
