import { JsonUtil } from '../../models/json-util';

export class PhoneUtil {
  /** Ten digits as "(614) 555-0140", anything else as it was written. */
  static formatTelNum(phoneNumber: string): string {
    const [, area, exchange, line] = /^(\d{3})(\d{3})(\d{4})$/.exec(phoneNumber.replace(/\D/g, '')) ?? [];
    return area ? `(${area}) ${exchange}-${line}` : phoneNumber;
  }

  /** Opens the phone's dialler with the number, if there is one. */
  static callNumber(phoneNumber: string | null | undefined): void {
    if (!phoneNumber) return;
    // Without its plus, a number with a country's code is another number.
    const plus = /^\D*\+/.test(phoneNumber) ? '+' : '';
    window.open(`tel:${plus}${JsonUtil.removeIllegalJsonCharacters(phoneNumber)}`, '_self');
  }
}
