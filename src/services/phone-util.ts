import { JsonUtil } from '../models/json-util';

export class PhoneUtil {
  /** Opens the phone's dialler with the number, if there is one. */
  static callNumber(phoneNumber: string | null | undefined): void {
    if (!phoneNumber) return;
    window.open(`tel:${JsonUtil.removeIllegalJsonCharacters(phoneNumber)}`, '_self');
  }
}
