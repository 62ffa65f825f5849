import { JsonUtil } from '../models/json-util';

export class PhoneUtil {
  /** Opens the phone's dialler with the number. */
  static callNumber(phoneNumber: string): void {
    window.open(`tel:${JsonUtil.removeIllegalJsonCharacters(phoneNumber)}`, '_self');
  }
}
