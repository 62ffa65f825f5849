/*
 * Fills the store with the branch and its website, three customer companies with their accounts,
 * and the users who log in for them. A user is spread over several records: a contact with
 * settings and approval rules, the login with its password, a permissions row and, for some roles,
 * links to single accounts. The other seeds look these records up, often by their place in the
 * list, so this has to run before them and the order of accounts and of the first users is part of
 * the contract.
 */
import type { Org } from '../org';
import { permissionNames, type NotificationSwitches, type Records } from '../records';
import type { Row } from '../store';
import { settingsOf } from '../users';

/** Every demo user's password. */
export const PASSWORD = 'conduit-and-wire';
export const DEMO_USER = 'demo@tarnwick.example';
/** Looks after one job: its account is her default one. */
export const ROSA = 'rosa@tarnwick.example';

/** The Contact's switches for notifications by e-mail, text message and push, and for job updates. */
const notificationFields = [
  ...['Order', 'Order_All', 'Sales_Order_All', 'Quote_All'].flatMap((event) => [
    `Email_${event}__c`,
    `Sms_${event}__c`,
    `Push_${event}__c`,
  ]),
  ...['Order_Status', 'Sales_Order_Update', 'Quote_Request', 'Quote_Confirmation'].flatMap((event) => [
    `Receive_${event}_Emails__c`,
    `Receive_${event}_Sms__c`,
    `Receive_${event}_Push__c`,
  ]),
  ...['Order', 'Web_Order'].flatMap((order) =>
    ['Invoiced', 'Ready_Pick_Up', 'Ship'].flatMap((event) => [
      `Receive_${order}_${event}_Email__c`,
      `Receive_${order}_${event}_Sms__c`,
      `Receive_${order}_${event}_Push__c`,
    ]),
  ),
  'Receive_Job_Update_Emails__c',
  ...['Sun', 'Mon', 'Tues', 'Wed', 'Thurs', 'Fri', 'Sat'].map((day) => `Job_Update_Email_${day}__c`),
];

/** A Contact's own choices before it has made any. */
export const newContact = {
  Default_Account__c: null,
  Active_Account__c: null,
  Mobile_Tab_1__c: null,
  Mobile_Tab_2__c: null,
  Mobile_Tab_3__c: null,
  Require_Approval_For_Web_Orders__c: false,
  Approval_Required_All__c: false,
  Approval_Amount__c: null,
  Approver__c: null,
  Job_Update_Email_Frequency__c: null,
  ...(Object.fromEntries(
    notificationFields.map((field) => [field, ['Email_Order__c', 'Receive_Order_Ship_Email__c'].includes(field)]),
  ) as NotificationSwitches),
};

type Account = Row<'PC_Customer_Account__c'>;
/**
 * State and country aren't part of it, since customer() sets OH and US for all.
 */
type Street = [line: string, city: string, zip: string];

export function seedPeople({ store, logins }: Org): void {
  const branch = store.insert('Profit_Center__c', {
    Name: 'Tarnwick Electric Supply - Bellhaven',
    Profit_Center_Name__c: 'Bellhaven',
    PC_Location_Number__c: '0417',
  });
  const website = store.insert('Website__c', {
    Name: 'Tarnwick Electric Supply',
    Doing_Business_As_Name__c: 'Tarnwick Electric Supply',
    Primary_Profit_Center__c: branch.Id,
    Color_1__c: '0B5CAD',
    Phone__c: '(614) 555-0140',
    Emergency_Hours_Phone__c: '(614) 555-0199',
    Fax__c: '(614) 555-0141',
    Customer_Service_Email__c: 'counter@tarnwick.example',
    Tracking_ID__c: 'UA-00000000-1',
    Include_Google_Analytics__c: true,
    Default_Search_Stock__c: false,
    Profit_Center_Address_1__c: '2250 Foundry Row',
    Profit_Center_Address_2__c: 'Dock 4',
    Profit_Center_Address_City__c: 'Bellhaven',
    Profit_Center_Address_State__c: 'OH',
    Profit_Center_Address_Zip__c: '43015',
    Profit_Center_Address_Country__c: 'US',
    Business_Hours_Monday_Friday__c: '6:30 AM - 5:00 PM',
    Business_Hours_Saturday__c: '7:00 AM - 12:00 PM',
    Business_Hours_Sunday__c: 'Closed',
  });
  // Unlike the PDFs of the other seeds, which are stored as base64 in Body, the logo is given as a
  // path in File.
  store.insert('Attachment', {
    Name: 'logo.png',
    ContentType: 'image/png',
    ParentId: website.Id,
    File: 'seed/logo.png',
  });

  // Raised before each use, so the first company gets 20180 + 1013 = 21193. Its accounts then
  // count from zero: the first is 21193000, shown as 21193-000, and the second 21193001.
  let number = 20_180;
  function customer(
    name: string,
    accounts: [name: string, address: Street, more?: Partial<Records['PC_Customer_Account__c']>][],
  ) {
    const { Id } = store.insert('Account', { Name: name, ZUV_Customer_ID__c: String((number += 1_013)) });
    return accounts.map(([account, [line, city, zip], more], at): Account => {
      const digits = `${number}${String(at).padStart(3, '0')}`;
      // The first account of a company is its shop and the rest are jobs, unless more says
      // otherwise, as it does for the service trucks.
      return store.insert('PC_Customer_Account__c', {
        Name: digits,
        Customer__c: Id,
        Account_Name__c: account,
        Account_Type__c: at === 0 ? 'Shop' : 'Job',
        PC_Account_Number__c: digits,
        PC_Location_Number__c: branch.PC_Location_Number__c,
        Account_Number_for_Display__c: `${number}-${String(at).padStart(3, '0')}`,
        Status__c: 'Active',
        Hide_On_Portal__c: false,
        Is_Customer_PO_Required__c: false,
        Ship_To_Address_Line_1__c: line,
        Ship_To_Address_Line_2__c: null,
        Ship_To_Address_City__c: city,
        Ship_To_Address_State__c: 'OH',
        Ship_To_Address_Zip__c: zip,
        Ship_To_Address_Country__c: 'US',
        Is_Vmi_Enabled__c: false,
        ...more,
      });
    });
  }
  // Other seeds pick accounts by place: the first five of this company, and the eleventh overall,
  // which is the third company's shop (7 + 3 accounts come before it). Add new ones at the very
  // end, or those seeds get the wrong accounts.
  const fenwright = customer('Fenwright Electrical Contractors', [
    ['Fenwright Electrical - Shop', ['118 Tannery Lane', 'Bellhaven', '43015'], { Is_Vmi_Enabled__c: true }],
    [
      'Fenwright - Orchard Point Medical',
      ['4400 Orchard Point Pkwy', 'Bellhaven', '43017'],
      { Is_Customer_PO_Required__c: true },
    ],
    [
      'Fenwright - Mill Race Lofts',
      ['76 Mill Race St', 'Corran Falls', '43066'],
      { Ship_To_Address_Line_2__c: 'Gate B' },
    ],
    [
      'Fenwright - Service Trucks',
      ['118 Tannery Lane', 'Bellhaven', '43015'],
      { Account_Type__c: 'Shop', Is_Vmi_Enabled__c: true },
    ],
    ['Fenwright - Harlow Middle School', ['900 Schoolhouse Rd', 'Harlow', '43031'], { Is_Vmi_Enabled__c: true }],
    ['Fenwright - Old Depot Renovation', ['12 Station Sq', 'Corran Falls', '43066'], { Status__c: 'Inactive' }],
    ['Fenwright - Internal Transfers', ['118 Tannery Lane', 'Bellhaven', '43015'], { Hide_On_Portal__c: true }],
  ]);
  const osterby = customer('Osterby Power & Light Services', [
    ['Osterby Power & Light - Shop', ['3051 Quarry Rd', 'Harlow', '43031'], { Is_Vmi_Enabled__c: true }],
    ['Osterby - Lakeview Cold Storage', ['1 Lakeview Industrial Dr', 'Pellam', '43074']],
    ['Osterby - County Garage', ['640 Route 9', 'Pellam', '43074']],
  ]);
  const tillman = customer('Tillman & Rourke Electric', [
    ['Tillman & Rourke Electric - Shop', ['57 Canal St', 'Corran Falls', '43066']],
    ['Tillman & Rourke - Beacon Hill Homes', ['200 Beacon Hill Loop', 'Bellhaven', '43017']],
  ]);

  // Maps a role to its profile's Id. A role is a plain string to user(), so one that isn't listed
  // here would leave ProfileId undefined without a type error.
  const profiles = Object.fromEntries(
    ['Standard', 'Light', 'Limited'].map((role) => [
      role,
      store.insert('Profile', { Name: `Partner Community User - ${role}` }).Id,
    ]),
  );

  // Adds a user with all that belongs to one and returns the User's Id, not the Contact's;
  // approvers are set by that Id. The denied names are switched off among the permissions, and
  // more reaches the Contact alone.
  function user(
    username: string,
    [FirstName, LastName, Title]: string[],
    role: string,
    company: Account,
    accounts: Account[],
    denied: readonly string[] = [],
    more: Partial<Records['Contact']> = {},
  ): string {
    // The phone number's last digits come from the count of users so far: the first gets 0120, the
    // next 0121. This has to be read before the new User is inserted.
    const named = {
      FirstName,
      LastName,
      Email: username,
      Phone: `(614) 555-01${String(20 + store.find('User').length)}`,
    };
    // Everything is allowed unless denied, except accountClosed, which is a restriction and stays
    // off for everybody.
    const permissions = Object.fromEntries(
      permissionNames.map((name) => [name, name !== 'accountClosed' && !denied.includes(name)]),
    ) as Record<(typeof permissionNames)[number], boolean>;
    // The active account has to follow the newContact spread, whose null would otherwise win. It
    // is the first of the user's accounts, or null for a user without one, and more can still
    // replace whatever stands above it.
    const contact = store.insert('Contact', {
      ...named,
      Fax: null,
      AccountId: company.Customer__c,
      ...newContact,
      Active_Account__c: accounts[0]?.Id ?? null,
      ...settingsOf(permissions),
      Active__c: true,
      Allow_VMI_Edit__c: permissions.isVmiEnabled,
      Access_Accounts__c: role === 'Standard',
      Share_Catalog__c: true,
      ...more,
    });
    // Comes after the Contact for its Id and for Active__c, so a contact made inactive through
    // more gets an inactive login as well.
    const { Id } = store.insert('User', {
      ...named,
      Username: username,
      Name: `${FirstName} ${LastName}`,
      Title,
      Fax: null,
      UserType: 'PowerPartner',
      IsActive: contact.Active__c,
      ContactId: contact.Id,
      ProfileId: profiles[role],
      Portal_Search_Sort_By__c: null,
    });
    logins.setPassword(Id, PASSWORD);
    // Standard users have Access_Accounts__c set in place of links. The others get one link for
    // each account they were given, so a user with an empty list has none.
    if (role !== 'Standard') {
      for (const account of accounts)
        store.insert('Contact_Account__c', { Contact__c: contact.Id, Account__c: account.Id });
    }
    store.insert('Portal_Permissions__c', { User__c: Id, ...permissions });
    return Id;
  }

  const administration = ['showUsers', 'allowBilltrustSso', 'showColumn3Prices'];
  // Has to stay the first user, since other seeds take the first User and Contact for the demo
  // user's. The Id is kept for the apprentice below, whose orders this user approves.
  const administrator = user(
    DEMO_USER,
    ['Dana', 'Fenwright', 'Purchasing Manager'],
    'Standard',
    fenwright[0],
    fenwright,
  );
  user('standard@tarnwick.example', ['Marcus', 'Oyelaran', 'Foreman'], 'Light', fenwright[0], fenwright.slice(0, 3), [
    ...administration,
    'allowProductBuilder',
  ]);
  user(
    'limited@tarnwick.example',
    ['Priya', 'Sandoval', 'Apprentice'],
    'Limited',
    tillman[0],
    tillman,
    [
      ...administration,
      'showPrices',
      'showOrdersAndInvoices',
      'showCreditMemos',
      'showStatements',
      'allowProductBuilder',
      'allowCreditCardPayment',
      'isVmiEnabled',
      'enableToolManager',
    ],
    { Require_Approval_For_Web_Orders__c: true, Approval_Required_All__c: true },
  );
  // Has a company but no accounts, so the active account is null.
  user('noaccount@tarnwick.example', ['Lee', 'Abernathy', 'Estimator'], 'Light', osterby[0], [], administration);
  // Just one of the three has a default account, the medical centre's, while the active one is
  // still the shop, the first in the slice.
  for (const [username, ...name] of [
    [ROSA, 'Rosa', 'Delacroix', 'Project Manager'],
    ['theo@tarnwick.example', 'Theo', 'Winterbourne', 'Service Technician'],
    ['ingrid@tarnwick.example', 'Ingrid', 'Vasquez-Halloran', 'Warehouse Lead'],
  ])
    user(username, name, 'Light', fenwright[0], fenwright.slice(0, 3), administration, {
      Default_Account__c: username === ROSA ? fenwright[1].Id : null,
    });
  user(
    'greta@tarnwick.example',
    ['Greta', 'Lindqvist', 'Estimator'],
    'Light',
    fenwright[0],
    fenwright.slice(0, 2),
    administration,
    { Active__c: false },
  );
  // Needs approval with an amount of 500 set and an approver named. The null phone applies to the
  // Contact; the User keeps the generated number.
  user(
    'owen@tarnwick.example',
    ['Owen', 'Castellane', 'Apprentice'],
    'Limited',
    fenwright[0],
    fenwright.slice(1, 2),
    [...administration, 'showStatements', 'showCreditMemos', 'isVmiEnabled', 'enableToolManager'],
    {
      Require_Approval_For_Web_Orders__c: true,
      Phone: null,
      Approval_Amount__c: 500,
      Approver__c: administrator,
      Share_Catalog__c: false,
    },
  );

  const approver = user(
    'approver@tarnwick.example',
    ['Ines', 'Rourke', 'Project Manager'],
    'Standard',
    tillman[0],
    tillman,
  );
  // Picks out the contacts that need approval but name no approver, here the limited user alone.
  // That user was added before the approver existed, so the link can only be set now.
  const isWithout = (contact: Row<'Contact'>) => contact.Require_Approval_For_Web_Orders__c && !contact.Approver__c;
  for (const { Id } of store.find('Contact', isWithout)) store.update('Contact', Id, { Approver__c: approver });
}
