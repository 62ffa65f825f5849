import type { VmiAccount } from './vmi-account';

/** A record as the organisation sends it: named fields, related records under their relationship's name. */
export type SObject = Record<string, unknown>;

export interface Account {
  Id: string;
  PC_Account_Number__c?: string;
  /** The branch that the account belongs to. */
  PC_Location_Number__c?: string;
  Account_Number_for_Display__c?: string;
  Account_Name__c?: string;
  Account_Type__c?: string;
  /** The parent customer's id. */
  Customer__c?: string;
  Customer__r?: { ZUV_Customer_ID__c?: number | string };
  Hide_On_Portal__c?: boolean;
  Is_Customer_PO_Required__c?: boolean;
}

/** The distributor's site that the user belongs to, and how to reach its branch. */
export interface Website {
  Id: string;
  Doing_Business_As_Name__c?: string;
  Phone__c?: string;
  Emergency_Hours_Phone__c?: string;
  Customer_Service_Email__c?: string;
  Fax__c?: string;
  Profit_Center_Address_1__c?: string;
  Profit_Center_Address_2__c?: string;
  Profit_Center_Address_City__c?: string;
  Profit_Center_Address_State__c?: string;
  Profit_Center_Address_Zip__c?: string;
  Business_Hours_Monday_Friday__c?: string;
  Business_Hours_Saturday__c?: string;
  Business_Hours_Sunday__c?: string;
  Tracking_ID__c?: string;
  Include_Google_Analytics__c?: boolean;
  /** Searches find only what the branch stocks, unless the user wants all. */
  Default_Search_Stock__c?: boolean;
}

export interface Cart {
  Id: string;
  /** The customer's account that it is for. */
  Account__c?: string;
  Total_Cart_Items__c?: number;
  Subtotal__c?: number;
  Discount__c?: string;
  Discount_Amount__c?: number;
  Shipping__c?: number;
  Tax__c?: number;
  Delivery_Fee__c?: number;
  Total__c?: number;
  /** "On Account" or "Credit Card". */
  Payment_Method__c?: string;
  /** The chosen shipping option. */
  Shipping_Matrix_Entry__c?: string;
  Carrier__c?: string;
  Carrier_Account_Number__c?: string;
  LastModifiedDate?: string;
  Status__c?: string;
}

export interface CartLine {
  Id: string;
  /** A text while the user types it. */
  Quantity_Ordered__c?: number | string;
  Is_Saved_For_Later__c?: boolean;
  Notes__c?: string;
  Is_Custom__c?: boolean;
  /** Ordered by a photo of the product. */
  Is_Attachment__c?: boolean;
  Sales_Quote__c?: string;
  Sales_Quote__r?: { SR_Num__c?: number; Line_Count__c?: number; Lot_Quote__c?: boolean; Is_Multi_Lot__c?: boolean };
  Customer_Part_Number__c?: string;
  PB_Item_Data__c?: string;
  /** The product of the builder's that it was chosen as. */
  PB_Matchup_Mfr_Cat__c?: string;
  /** The wire reel that it orders. */
  Wire_Reel_Id__c?: string;
  PB_Cart_Item_Group__c?: string;
  Cost_Per_Unit__c?: number;
  Cost_Unit_of_Measure__c?: string;
  Total_Cost__c?: number;
  Product_ID__c?: string;
  Catalog_Number__c?: string;
  Manufacturer_Code__c?: string;
}

export interface Contact {
  Id: string;
  AccountId?: string;
  FirstName?: string;
  LastName?: string;
  Mobile_Tab_1__c?: string;
  Mobile_Tab_2__c?: string;
  Mobile_Tab_3__c?: string;
  Require_Approval_For_Web_Orders__c?: boolean;
  Approval_Required_All__c?: boolean;
  /** Orders above it need an approval. */
  Approval_Amount__c?: number | string;
}

export interface User {
  Id: string;
  FirstName?: string;
  LastName?: string;
  Email?: string;
  Portal_Search_Sort_By__c?: string;
  Contact: Contact;
}

/** What the user may see and do. */
const permissionNames = [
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
export type Permission = (typeof permissionNames)[number];
export type Permissions = Partial<Record<Permission, boolean>>;

/** With false for what nobody has filled in: requests must say it. */
export function allPermissions(given: Permissions): Required<Permissions> {
  return Object.fromEntries(permissionNames.map((name) => [name, !!given[name]])) as Required<Permissions>;
}

interface MobileSettings {
  Search_API_URL__c: string;
  Search_Suggestions_API_URL__c: string;
  Category_API_URL__c: string;
  Frequently_Purchased_API_URL__c: string;
  Google_Analytics_API_URL__c?: string;
}

/** The signed-in user's data: loaded after the login, read by every feature. */
export interface GeneralData {
  user: User;
  profile?: { Name?: string };
  website: Website;
  permissions: Permissions;
  colors?: { Color_1__c?: string };
  mobileSettings: MobileSettings;
  herokuInfo?: { Search_Url__c: string };
  inStockText?: string;
  outOfStockText?: string;
  nonStockText?: string;
  leadTime?: string | number;
  isCpnEnabled?: boolean;
  defaultAccountFilterId?: string;
  activeProfitCenter: { Id: string; PC_Location_Number__c?: string };
  activeCart: Cart;
  activeAccount?: Account;
  vmiEnabledAccountIds?: string[];
  vmiEnabledAccounts?: VmiAccount[];
  websiteManufacturerSettings?: unknown;
  suppressedAttributes?: string[];
  fullSiteUrl?: string;
  logoAttachmentId?: string;
  availableLimitedSettings?: Record<string, boolean>;
  userInclusions?: unknown;
}
