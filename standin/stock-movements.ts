import type { Row, Store } from './store';

type Text = string | null;

declare module './records' {
  interface Records {
    /** Something put into or taken out of a customer's stock. */
    Vmi_Movement__c: {
      PC_Customer_Account__c: string;
      Manufacturer_Code__c: string;
      Catalog_Number__c: string;
      /** "Replenishment", "ScanIn", "ScanOut", "CycleCount", … */
      Type__c: string;
      Quantity__c: number | null;
      Moved_On__c: string;
      Created_By__c: Text;
      Job_Name__c: Text;
      PO_Number__c: Text;
      Notes__c: Text;
      Line_Notes__c: Text;
      Web_Order__c: Text;
      Quote__c: Text;
      /** The account's own fields, as a JSON list. */
      Custom_Fields__c: Text;
    };
  }
}

type Movement = Row<'Vmi_Movement__c'>;

/** Enters a movement of a stocked product; the reports on the stock are derived from these. */
export function addMovement(
  store: Store,
  stock: Row<'Vmi_Product__c'>,
  movement: Pick<Movement, 'Type__c' | 'Quantity__c' | 'Created_By__c'> & Partial<Movement>,
): void {
  const product = store.get('Product', stock.Product_ID__c)!;
  store.insert('Vmi_Movement__c', {
    PC_Customer_Account__c: stock.PC_Customer_Account__c,
    Manufacturer_Code__c: product.makerCode,
    Catalog_Number__c: product.catalogNumber,
    Moved_On__c: new Date().toISOString(),
    Job_Name__c: null,
    PO_Number__c: null,
    Notes__c: null,
    Line_Notes__c: null,
    Web_Order__c: null,
    Quote__c: null,
    Custom_Fields__c: null,
    ...movement,
  });
}
