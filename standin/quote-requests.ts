import { productLine } from './carts';
import type { Records } from './records';
import type { Row, Store } from './store';

export type QuoteRequest = Records['Quote_Request__c'];
export type QuoteRequestLine = Records['Quote_Request_Line__c'];

export const emptyRequest: Omit<QuoteRequest, 'CreatedById' | 'PC_Customer_Account__c'> = {
  Is_Submitted__c: false,
  Generated_Reference_ID__c: null,
  Items_Count__c: 0,
  Order_Required_By_Date__c: null,
  Quote_Expected_Date__c: null,
  Request_For_Quote_Contact_Name__c: null,
  Customer_Email_Address__c: null,
  Customer_Phone_Number__c: null,
  Customer_Fax_Number__c: null,
  Additional_Emails__c: null,
  Job_Name__c: null,
  Notes__c: null,
  Is_Repair_Warranty__c: false,
  Sales_Quote__c: null,
};

export function addItem(store: Store, requestId: string, item: Partial<QuoteRequestLine>) {
  return store.insert('Quote_Request_Line__c', {
    Cart_Line__c: null,
    Product_ID__c: null,
    Manufacturer_Code__c: null,
    Catalog_Number__c: null,
    Description__c: null,
    Long_Description__c: null,
    Quantity_Ordered__c: 1,
    Customer_Part_Number__c: null,
    Customer_Part_Description__c: null,
    Line_Type__c: 'Item',
    Is_Custom__c: false,
    Is_Attachment__c: false,
    Notes__c: null,
    PB_Item_Data__c: null,
    ...item,
    Quote_Request__c: requestId,
  });
}

export function catalogItem(product: Row<'Product'>, quantity: number): Partial<QuoteRequestLine> {
  const { Product_ID__c, Manufacturer_Code__c, Catalog_Number__c } = productLine(product, quantity);
  return {
    Product_ID__c,
    Manufacturer_Code__c,
    Catalog_Number__c,
    Description__c: product.name,
    Long_Description__c: product.description,
    Quantity_Ordered__c: quantity,
  };
}

/** Gives the request its number, which puts it into the list. */
export function submit(store: Store, id: string, answers: Partial<QuoteRequest>): Row<'Quote_Request__c'> {
  const isRepair = store.get('Quote_Request__c', id)!.Is_Repair_Warranty__c;
  const isAlike = (each: QuoteRequest) => each.Is_Submitted__c && each.Is_Repair_Warranty__c === isRepair;
  const number = 10_401 + store.find('Quote_Request__c', isAlike).length;
  const Generated_Reference_ID__c = `${isRepair ? 'RW' : 'RQ'}-${String(number).padStart(7, '0')}`;
  return store.update('Quote_Request__c', id, { ...answers, Is_Submitted__c: true, Generated_Reference_ID__c });
}
