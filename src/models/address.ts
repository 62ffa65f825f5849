import type { SObject } from './general-data';
import { read } from './record-reader';
import { StringUtil } from './string-util';

/** The fields that may hold each part of an address; the first filled one counts. */
const fields = {
  addressLine1: [
    'Address_Line_1__c',
    'Street_Address_1__c',
    'Ship_To_Address_Line_1__c',
    'Ship_Address_Line_1__c',
    'Profit_Center_Address_1__c',
    'Bill_To_Address_Line_1__c',
  ],
  addressLine2: [
    'Address_Line_2__c',
    'Street_Address_2__c',
    'Ship_To_Address_Line_2__c',
    'Ship_Address_Line_2__c',
    'Profit_Center_Address_2__c',
    'Bill_To_Address_Line_2__c',
  ],
  city: [
    'City__c',
    'Ship_To_Address_City__c',
    'Ship_Address_City__c',
    'Profit_Center_Address_City__c',
    'Bill_To_Address_City__c',
  ],
  country: [
    'Country__c',
    'Ship_To_Address_Country__c',
    'Ship_To_Country__c',
    'Ship_Address_Country__c',
    'Profit_Center_Address_Country__c',
    'Bill_To_Address_Country__c',
  ],
  state: [
    'State__c',
    'Ship_To_Address_State__c',
    'Ship_Address_State__c',
    'Profit_Center_Address_State__c',
    'Bill_To_Address_State__c',
  ],
  zip: [
    'Zip__c',
    'Ship_To_Address_Zip__c',
    'Ship_Address_Zip__c',
    'Profit_Center_Address_Zip__c',
    'Bill_To_Address_Zip__c',
  ],
};

const billToFields: typeof fields = {
  addressLine1: ['Bill_To_Address_Line_1__c'],
  addressLine2: ['Bill_To_Address_Line_2__c'],
  city: ['Bill_To_Address_City__c'],
  country: ['Bill_To_Address_Country__c', 'Bill_To_Country__c'],
  state: ['Bill_To_Address_State__c'],
  zip: ['Bill_To_Address_Zip__c'],
};

type Text = string | null;

/** A postal address, read from any record that holds one. */
export class Address {
  addressLine1?: Text;
  addressLine2?: Text;
  city?: Text;
  state?: Text;
  zip?: Text;
  country?: Text;
  checkoutAddressId?: Text;
  nickname?: Text;
  newAddress = false;
  isBilling: boolean;
  isShipping: boolean;
  defaultBilling: boolean;
  defaultShipping: boolean;

  constructor(record: object, billTo = false) {
    const source = record as Record<string, string | undefined>;
    const { flag } = read(record as SObject);
    const from = billTo ? billToFields : fields;
    const filled = (name: string) => StringUtil.isDefined(source[name]) && source[name] !== '';
    const first = (names: string[]): string | undefined => source[names.find(filled) ?? ''];

    this.addressLine1 = first(from.addressLine1);
    // The billing address's suite number belongs to no other street.
    const billedStreet = from.addressLine1.find(filled) === 'Bill_To_Address_Line_1__c';
    this.addressLine2 = first(from.addressLine2.filter((name) => billedStreet || !name.startsWith('Bill_To')));
    this.city = first(from.city);
    this.state = first(from.state);
    this.zip = first(from.zip);
    this.country = first(from.country);
    this.checkoutAddressId = first(['Id']);
    this.nickname = first(['Nickname__c', 'Name__c']);
    this.isBilling = flag('Billing__c');
    this.isShipping = flag('Shipping__c');
    this.defaultBilling = flag('Default_Billing__c');
    this.defaultShipping = flag('Default_Shipping__c');
  }

  /** The record's address, or null where it lacks what a delivery needs. */
  static createNew(source: object, billTo = false): Address | null {
    const address = new Address(source, billTo);
    return address.isValid() ? address : null;
  }

  /** Stands for the billing address where none is needed, and therefore counts as valid. */
  static emptyAddress(): Address {
    return {
      addressLine1: null,
      addressLine2: null,
      city: null,
      state: null,
      zip: null,
      country: null,
      checkoutAddressId: null,
      nickname: null,
      newAddress: false,
      isBilling: false,
      isShipping: false,
      defaultBilling: false,
      defaultShipping: false,
      addressString: () => '',
      isValid: () => true,
    };
  }

  isValid(): boolean {
    return [this.addressLine1, this.city, this.state, this.zip].every(StringUtil.isNotBlank);
  }

  addressString(): string {
    const place = [this.addressLine1, this.addressLine2, this.city, this.state].filter(Boolean).join(', ');
    return [[place, this.zip].filter(Boolean).join(' '), this.country].filter(Boolean).join(', ');
  }
}
