import { NumberUtil } from './number-util';
import { read } from './record-reader';
import { StringUtil } from './string-util';

interface ShippingOption {
  Id?: string;
  Allow_Customer_Carrier_Account_Numbers__c?: boolean;
  Charge_Ceiling__c?: number | string;
  Charges__c?: string;
  Display_Name__c?: string;
  Has_Charge_Ceiling__c?: boolean;
  Is_Active__c?: boolean;
  Is_Default__c?: boolean;
  Label__c?: string;
  Load_ID__c?: string;
  Method__c?: string;
  Service_Level__c?: string;
  Shipping_Charges_Flat_Rate__c?: number | string;
  Shipping_Charges_Minimum__c?: number | string;
  Shipping_Charges_Percent__c?: number | string;
  Shipping_Matrix__c?: string;
  Type__c?: string;
}

/** A shipping option as replies carry it: the option's record and what it costs for this cart. */
export interface ShippingMatrixEntry {
  entry: ShippingOption;
  label?: string;
}

/** A way to get an order to the customer, with its charges as numbers; a charge of zero is none. */
export class ShippingMatrixEntryWrapper {
  readonly allowCustomerCarrierAccountNumbers?: boolean;
  readonly chargeCeiling?: number;
  readonly charges?: string;
  readonly displayName?: string;
  readonly hasChargeCeiling?: boolean;
  readonly isActive?: boolean;
  readonly isDefault?: boolean;
  /** The option's name, such as "Will Call". */
  readonly label?: string;
  readonly shippingCost?: string;
  readonly loadId?: string;
  readonly method?: string;
  readonly serviceLevel?: string;
  readonly id: string;
  readonly shippingChargesFlatRate?: number;
  readonly shippingChargesMinimum?: number;
  readonly shippingChargesPercent?: number;
  readonly shippingMatrixId?: string;
  readonly type?: string;

  constructor({ entry, label }: ShippingMatrixEntry) {
    const { text, flag } = read(entry);
    this.allowCustomerCarrierAccountNumbers = flag('Allow_Customer_Carrier_Account_Numbers__c');
    this.chargeCeiling = NumberUtil.parseFloat(entry.Charge_Ceiling__c);
    this.charges = text('Charges__c');
    this.displayName = text('Display_Name__c');
    this.hasChargeCeiling = flag('Has_Charge_Ceiling__c');
    this.isActive = flag('Is_Active__c');
    this.isDefault = flag('Is_Default__c');
    this.label = text('Label__c');
    this.shippingCost = label;
    this.loadId = text('Load_ID__c');
    this.method = text('Method__c');
    this.serviceLevel = text('Service_Level__c');
    this.id = entry.Id!;
    this.shippingChargesFlatRate = NumberUtil.parseFloat(entry.Shipping_Charges_Flat_Rate__c);
    this.shippingChargesMinimum = NumberUtil.parseFloat(entry.Shipping_Charges_Minimum__c);
    this.shippingChargesPercent = NumberUtil.parseFloat(entry.Shipping_Charges_Percent__c);
    this.shippingMatrixId = text('Shipping_Matrix__c');
    this.type = text('Type__c');
  }

  /** Whether the customer picks the order up. */
  isWillCall(): boolean {
    return StringUtil.lowercaseEquals(this.label, 'Will Call');
  }
}

/** The options of a reply, in its order. */
export function shippingOptionsOf(entries: ShippingMatrixEntry[] | undefined): ShippingMatrixEntryWrapper[] {
  return (entries ?? []).map((entry) => new ShippingMatrixEntryWrapper(entry));
}
