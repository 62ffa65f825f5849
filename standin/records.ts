/** The shapes of the organisation's objects. A feature adds its own from its file: `declare module '../records'`. */
export interface Records {
  User: {
    Username: string;
    Email: string;
    FirstName: string;
    LastName: string;
    Name: string;
    Phone: string | null;
    Fax: string | null;
    Title: string | null;
    UserType: string;
    IsActive: boolean;
    ContactId: string;
    ProfileId: string;
    Portal_Search_Sort_By__c: string | null;
  };
  Contact: Contact;
  Profile: { Name: string };
  /** A contractor; it orders through one or more PC_Customer_Account__c. */
  Account: { Name: string; ZUV_Customer_ID__c: string };
  PC_Customer_Account__c: CustomerAccount;
  /** An account that a user who is not an administrator may act for. */
  Contact_Account__c: { Contact__c: string; Account__c: string };
  Website__c: Website;
  Profit_Center__c: { Name: string; PC_Location_Number__c: string; Profit_Center_Name__c: string };
  /** What a user may see and do: the flags of the general data. */
  Portal_Permissions__c: { User__c: string } & Record<(typeof permissionNames)[number], boolean>;
  /** Its content is a file of this folder, or Base64 text. */
  Attachment: { Name: string; ContentType: string; ParentId: string; File?: string; Body?: string };
  Push_Registration__c: { User__c: string; Registration_Id__c: string; Device_UUID__c: string };
  Product: Product;
  Cart__c: Cart;
  Cart_Line__c: CartLine;
  Shipping_Matrix_Entry__c: ShippingMatrixEntry;
  Discount__c: Discount;
  Sales_Quote__c: SalesQuote;
  Sales_Quote_Line__c: SalesQuoteLine;
}

export const permissionNames = [
  'showPrices',
  'showColumn3Prices',
  'showAvailability',
  'showOrdersAndInvoices',
  'showCreditMemos',
  'showStatements',
  'showJobs',
  'showUsers',
  'showKeywords',
  'allowWebOrders',
  'allowRequestQuote',
  'allowSaveCarts',
  'allowSms',
  'allowCarrierNumbers',
  'allowCanadianAddresses',
  'allowMexicanAddresses',
  'allowProductBuilder',
  'allowRepairWarranty',
  'allowDiscussions',
  'allowBilltrustSso',
  'allowMaterialRelease',
  'allowProductsAddedByPhoto',
  'allowProductSearchBarcodeScan',
  'allowCreditCardPayment',
  'canStartDiscussion',
  'displayRecentlyViewedItems',
  'isVmiEnabled',
  'enableToolManager',
  'accountClosed',
] as const;

type Contact = {
  AccountId: string;
  FirstName: string;
  LastName: string;
  Email: string;
  Phone: string | null;
  Fax: string | null;
  Default_Account__c: string | null;
  /** The account the user acts for now. */
  Active_Account__c: string | null;
  Mobile_Tab_1__c: string | null;
  Mobile_Tab_2__c: string | null;
  Mobile_Tab_3__c: string | null;
  Require_Approval_For_Web_Orders__c: boolean;
  Approval_Required_All__c: boolean;
  Approval_Amount__c: number | null;
  /** The User who approves this user's web orders. */
  Approver__c: string | null;
  Job_Update_Email_Frequency__c: string | null;
} & NotificationSwitches &
  UserSettings;

/** The switches for notifications by channel and event, and the days on which job updates are sent. */
export type NotificationSwitches = Record<
  | `${'Email' | 'Sms' | 'Push' | 'Receive'}_${string}__c`
  | `Job_Update_Email_${'Sun' | 'Mon' | 'Tues' | 'Wed' | 'Thurs' | 'Fri' | 'Sat'}__c`,
  boolean
>;

interface CustomerAccount {
  Name: string;
  Customer__c: string;
  Account_Name__c: string;
  Account_Type__c: 'Shop' | 'Job';
  PC_Account_Number__c: string;
  /** The branch's `PC_Location_Number__c`. */
  PC_Location_Number__c: string;
  Account_Number_for_Display__c: string;
  Status__c: 'Active' | 'Inactive';
  Hide_On_Portal__c: boolean;
  Is_Customer_PO_Required__c: boolean;
  Ship_To_Address_Line_1__c: string;
  Ship_To_Address_Line_2__c: string | null;
  Ship_To_Address_City__c: string;
  Ship_To_Address_State__c: string;
  Ship_To_Address_Zip__c: string;
  Ship_To_Address_Country__c: string;
  Is_Vmi_Enabled__c: boolean;
  /** What its stock may hold at most, and what is on order, is not for its users. */
  Hides_Stock_Quantities__c?: boolean;
}

interface Website {
  Name: string;
  Doing_Business_As_Name__c: string;
  Primary_Profit_Center__c: string;
  Color_1__c: string;
  Phone__c: string;
  Emergency_Hours_Phone__c: string;
  Fax__c: string;
  Customer_Service_Email__c: string;
  Tracking_ID__c: string;
  Include_Google_Analytics__c: boolean;
  Default_Search_Stock__c: boolean;
  Profit_Center_Address_1__c: string;
  Profit_Center_Address_2__c: string | null;
  Profit_Center_Address_City__c: string;
  Profit_Center_Address_State__c: string;
  Profit_Center_Address_Zip__c: string;
  Profit_Center_Address_Country__c: string;
  Business_Hours_Monday_Friday__c: string;
  Business_Hours_Saturday__c: string;
  Business_Hours_Sunday__c: string;
}

/** A catalog item with all that search, pricing and stock need to know. `Id` is the search service's product id. */
export interface Product {
  maker: string;
  /** The maker's four-letter code in the distributor's books. */
  makerCode: string;
  /** The maker's own number, and the distributor's number for an item it stocks. */
  catalogNumber: string;
  localCatalogNumber: string;
  /** The line on a label: "12 AWG THHN Stranded Copper Wire, Red, 500 ft Reel". */
  name: string;
  /** The counter's abbreviated description: "12 THHN STR CU RED 500R". */
  shortDescription: string | null;
  description: string | null;
  /** From the widest category to the narrowest. */
  category: [string, string, string];
  /** Facets, by label: { "Wire Size": "12 AWG", "Color": "Red" }. */
  attributes: Record<string, string>;
  /** Price is for one, a hundred or a thousand. */
  priceUnit: 'E' | 'C' | 'M';
  listPrice: number;
  /** What this distributor's contractors pay. */
  price: number;
  /** Smallest quantity, and the step above it; feet for wire and pipe. */
  minimum: number;
  multiple: number;
  /** Kept in the branch. An item that is not is ordered from the maker. */
  stocked: boolean;
  onHand: number;
  /** Days until an item that is not on hand arrives. */
  leadTime: number;
  upc: string | null;
  unspsc: string;
  /** Items of one family are alternatives to each other. */
  family: string;
  /** Path of the picture on this server. */
  image: string | null;
  /** Nobody has entered the maker's form of its number, nor the unit of its price. */
  isHalfEntered?: boolean;
}

interface Cart {
  Name: string;
  Website__c: string;
  Account__c: string | null;
  Cart_Owner__c: string;
  /** A cart that has become an order or a quote request is done with. */
  Status__c: 'Active' | 'Saved' | 'Ordered' | 'Quote Requested';
  Session_Id__c: string | null;
  Total_Cart_Lines__c: number;
  Items_In_Cart__c: number;
  Total_Cart_Items__c: number;
  Subtotal__c: number;
  Payment_Method__c: string | null;
  Shipping_Matrix_Entry__c: string | null;
  Carrier__c: string | null;
  Carrier_Account_Number__c: string | null;
  Discount__c: string | null;
  Discount_Amount__c: number;
  Shipping__c: number;
  Total__c: number;
  /** A cart with a name is a product list. Lists form trees. */
  Catalog_Name__c?: string;
  Catalog_Parent__c?: string | null;
  Catalog_Visibility__c?: Visibility;
}
export type Visibility = 'All Users' | 'Only Me' | 'Select Users';

/** A way to ship and what it costs: a flat rate, or a part of the subtotal between a minimum and a ceiling. */
interface ShippingMatrixEntry {
  Shipping_Matrix__c: string;
  Label__c: string;
  Display_Name__c: string;
  Method__c: string;
  Service_Level__c: string;
  Load_ID__c: string;
  Type__c: string;
  Is_Active__c: boolean;
  Is_Default__c: boolean;
  Allow_Customer_Carrier_Account_Numbers__c: boolean;
  Charges__c: 'None' | 'Flat Rate' | 'Percent';
  Shipping_Charges_Flat_Rate__c: number | null;
  Shipping_Charges_Percent__c: number | null;
  Shipping_Charges_Minimum__c: number | null;
  Has_Charge_Ceiling__c: boolean;
  Charge_Ceiling__c: number | null;
  /** Offered from this subtotal on. */
  Minimum_Subtotal__c: number;
  /** Not offered to a cart that is paid by card. */
  On_Account_Only__c: boolean;
}

interface Discount {
  Name: string;
  Website__c: string;
  Discount_Code__c: string;
  Discount_Percentage__c: number;
  Start_Date__c: string | null;
  End_Date__c: string | null;
}

interface SalesQuote {
  SR_Num__c: number;
  Account__c: string;
  PC_Customer_Account__c: string;
  Account_Number__c: string;
  Customer_PO__c: string | null;
  Display_Type__c: string;
  Job_Name__c: string | null;
  Status__c: string;
  Placed_By__c: string | null;
  Quote_Date_Converted__c: string;
  Due_By_Date__c: string | null;
  Quote_Expiration_Date__c: string | null;
  Delivery_Date__c: string | null;
  Revision_Number__c: number | null;
  Revision_Date__c: string | null;
  Merchandise_Total__c: number;
  Ship_Charges__c: number;
  Quote_Amount_Tax__c: number;
  /** With freight and tax. */
  Quote_Amount__c: number;
  Quote_Total__c: number;
  Line_Count__c: number;
  /** Sold only as a whole: as one lot, or as several. */
  Lot_Quote__c: boolean;
  Is_Multi_Lot__c: boolean;
  Is_Repair_Warranty__c: boolean;
  Is_Repair_Warranty_Ordered__c: boolean;
  Notes__c: string | null;
  Inside_Sales_Person_Number_Text__c: string | null;
  Inside_Sales_Person_Name__c: string | null;
  Outside_Sales_Person_Number_Text__c: string;
  Outside_Sales_Person_Name__c: string;
  Ship_Method__c: string | null;
  Ship_Pay_Type__c: string | null;
  Service_Level__c: string | null;
  FOB_Type__c: string | null;
  Ship_Via__c: string | null;
  Ship_To_Address_Name__c: string;
  Ship_To_Address_Line_1__c: string;
  Ship_To_Address_Line_2__c: string | null;
  Ship_To_Address_City__c: string;
  Ship_To_Address_State__c: string;
  Ship_To_Address_Zip__c: string;
  Ship_To_Address_Telephone_Number__c: string | null;
  Ship_To_Address_Fax__c: string | null;
  Ship_To_Contact_Name__c: string | null;
  Ship_Contact_Phone__c: string | null;
}

interface SalesQuoteLine {
  Sales_Quote__c: string;
  /** The lot that the line belongs to, in a quote that is sold by the lot. */
  Lot__c: string | null;
  /** Free text between the items: only the description counts. */
  Is_Note__c: boolean;
  Product_ID__c: string | null;
  Manufacturer_Code__c: string | null;
  Catalog_Number__c: string | null;
  Customer_Part_Number__c: string | null;
  Customer_Part_Description__c: string | null;
  Description__c: string;
  Qty_Ordered__c: number;
  Price__c: number;
  Price_Unit_Of_Measurement__c: string;
  Cost_Unit_of_Measurement__c: string;
  Ext_Price__c: number;
  /** 5 is five percent. */
  Cash_Discount_Percent__c: number | null;
  Bill_Type__c: string;
  SQ_Line_Type__c: string;
  SRP_Sales_Quote_Line_ID__c: string;
}

export interface CartLine {
  Cart__c: string;
  Product_ID__c: string | null;
  Product_Name__c: string | null;
  Product_Description__c: string | null;
  Product_Image_URL__c: string | null;
  Product_Manufacturer__c: string | null;
  Manufacturer_Code__c: string | null;
  Catalog_Number__c: string | null;
  Stock_Indicator__c: string | null;
  Price_Source_Details__c: string | null;
  Cost_Per_Unit__c: number;
  Cost_Unit_of_Measure__c: string;
  Total_Cost__c: number;
  Quantity_Ordered__c: number;
  Is_Saved_For_Later__c: boolean;
  Is_Custom__c: boolean;
  Is_Attachment__c: boolean;
  Customer_Part_Number__c: string | null;
  Customer_Part_Description__c: string | null;
  Notes__c: string | null;
  Sort_Order__c: number;
  Sales_Quote__c: string | null;
  Sales_Quote_Line__c: string | null;
  Custom_Ordering_Fixture__c: string | null;
  Custom_Ordering_Fixture_Item__c: string | null;
  Wire_Reel_Id__c: string | null;
  PB_Cart_Item_Group__c: string | null;
  PB_Item_Data__c: string | null;
  PB_Matchup_Mfr_Cat__c: string | null;
}

export type Permission = (typeof permissionNames)[number];

/** What an administrator sets for a limited user, and the permissions that it gives or takes. */
export const allowing = {
  Place_Orders__c: ['allowWebOrders'],
  Request_Quotes__c: ['allowRequestQuote'],
  Pay_Invoices__c: ['allowBilltrustSso'],
  Allow_Vendor_Managed_Inventory__c: ['isVmiEnabled', 'enableToolManager'],
} as const satisfies Record<string, Permission[]>;
export const hiding = {
  Hide_Prices__c: ['showPrices'],
  Hide_List_Prices__c: ['showColumn3Prices'],
  Hide_Statements__c: ['showStatements'],
  Hide_Credit_Memos__c: ['showCreditMemos'],
  Hide_Invoice__c: ['showOrdersAndInvoices'],
  Hide_Jobs__c: ['showJobs'],
  Hide_Discussions__c: ['allowDiscussions', 'canStartDiscussion'],
} as const satisfies Record<string, Permission[]>;

export type Setting = keyof typeof allowing | keyof typeof hiding;
export type Settings = Record<Setting, boolean>;

type UserSettings = Settings &
  Record<'Active__c' | 'Allow_VMI_Edit__c' | 'Access_Accounts__c' | 'Share_Catalog__c', boolean>;
