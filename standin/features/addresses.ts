/*
 * Keeps the addresses a user can pick in an order and serves them over the /Mobile routes. Saved
 * and recent rows belong to a user through User__c, while account addresses are built on the fly
 * by addressOf, which gives them the same field names. Saving an address first clears the older
 * defaults and then writes the new row. Recent rows come from remember, which inserts one just
 * when no other source already has the address, and from seed, which also defines their table.
 */
import type { FastifyInstance } from 'fastify';
import { filled, flag, oneOf, optional, own, record, text } from '../checks';
import type { Org } from '../org';
import type { Row } from '../store';

/**
 * Declaration merging adds both record names to Records, so that store calls with these names are
 * typed.
 */
declare module '../records' {
  interface Records {
    Saved_Address__c: StoredAddress & {
      Nickname__c: string;
      Shipping__c: boolean;
      Billing__c: boolean;
      Default_Shipping__c: boolean;
      Default_Billing__c: boolean;
    };
    /**
     * A recent address has one use, while a saved one has a flag for each and can serve both.
     */
    Recent_Address__c: StoredAddress & { Type__c: 'Shipping' | 'Billing' };
  }
}

interface StoredAddress {
  User__c: string;
  Address_Line_1__c: string;
  Address_Line_2__c: string | null;
  City__c: string;
  State__c: string;
  Zip__c: string;
  Country__c: string | null;
}

const usStates =
  'AL AK AZ AR CA CO CT DE FL GA HI ID IL IN IA KS KY LA ME MD MA MI MN MS MO MT NE NV NH NJ NM NY NC ND OH OK OR PA RI SC SD TN TX UT VT VA WA WV WI WY'.split(
    ' ',
  );
const canadianProvinces = 'AB BC MB NB NL NS NT NU ON PE QC SK YT'.split(' ');
/**
 * The prefix keeps these codes apart from the two-letter ones. The three lists share no code, so a
 * state alone tells its country.
 */
const mexicanStates = ['MX-BCN', 'MX-CHH', 'MX-COA', 'MX-NLE', 'MX-SON', 'MX-TAM'];

export const state = oneOf(...usStates, ...canadianProvinces, ...mexicanStates);
/**
 * Whatever is in neither foreign list counts as US, so the name must have passed the state check
 * first. ON gives CA, MX-SON gives MX and OH gives US.
 */
const countryOf = (name: string) =>
  mexicanStates.includes(name) ? 'MX' : canadianProvinces.includes(name) ? 'CA' : 'US';

/** The addresses that an order can go to: those the user saved, the account's, and those used lately. */
export default function (_app: FastifyInstance, org: Org): void {
  org.apex.post(
    '/Mobile/SavedRecentlyUsedAddresses',
    {
      type: oneOf('Shipping', 'Billing'),
      websiteId: record('Website__c'),
      accountId: own('PC_Customer_Account__c'),
    },
    ({ user, body: { type, accountId: account } }) => {
      const { store } = org;
      const use = type === 'Shipping' ? 'Shipping__c' : 'Billing__c';
      // The chosen account comes back whatever its name is. Its customer's other accounts come
      // along only if their names end in 000.
      const accounts = store.find(
        'PC_Customer_Account__c',
        (each) => each.Id === account.Id || (each.Customer__c === account.Customer__c && each.Name.endsWith('000')),
      );
      // The flag named by use picks the saved addresses. Recent ones are reversed, so that the row
      // the store lists last comes first.
      return {
        savedAddresses: store.find('Saved_Address__c', (each) => each.User__c === user.Id && each[use]),
        accountAddresses: accounts.map((each) => ({
          ...addressOf(each),
          Id: each.Id,
          Name__c: each.Account_Name__c,
          Is_Default__c: each.Id === account.Id,
        })),
        recentlyUsed: store
          .find('Recent_Address__c', (each) => each.User__c === user.Id && each.Type__c === type)
          .reverse(),
      };
    },
  );

  org.apex.post('/Mobile/SavedAddresses', { websiteId: record('Website__c') }, ({ user }) =>
    org.store.find('Saved_Address__c', (each) => each.User__c === user.Id),
  );

  org.apex.post(
    '/Mobile/AddEditSavedAddress',
    {
      savedAddressId: optional(own('Saved_Address__c')),
      websiteId: record('Website__c'),
      nickname: text,
      address1: filled,
      address2: optional(text),
      city: filled,
      state,
      zip: filled,
      billing: flag,
      defaultBilling: flag,
      shipping: flag,
      defaultShipping: flag,
    },
    ({ user, body }) => {
      const { store } = org;
      // The same object serves insert and update, so an edit replaces all of these fields, not
      // just the changed ones. The country follows from the state and is not taken from the
      // request.
      const address = {
        User__c: user.Id,
        Nickname__c: body.nickname,
        Address_Line_1__c: body.address1,
        Address_Line_2__c: body.address2 || null,
        City__c: body.city,
        State__c: body.state,
        Zip__c: body.zip,
        Country__c: countryOf(body.state),
        Billing__c: body.billing,
        Default_Billing__c: body.defaultBilling,
        Shipping__c: body.shipping,
        Default_Shipping__c: body.defaultShipping,
      };
      // Older defaults are cleared before the address is written. In the other order the new
      // default would be found here too and lose its flag. Editing the present default clears it
      // for a moment, and the update sets it again.
      for (const field of ['Default_Billing__c', 'Default_Shipping__c'] as const) {
        // Saving without a default flag leaves the other addresses alone, so a user can end up
        // with no default.
        if (!address[field]) continue;
        for (const { Id } of store.find('Saved_Address__c', (each) => each.User__c === user.Id && each[field]))
          store.update('Saved_Address__c', Id, { [field]: false });
      }
      return body.savedAddressId
        ? store.update('Saved_Address__c', body.savedAddressId.Id, address)
        : store.insert('Saved_Address__c', address);
    },
  );

  org.apex.post('/Mobile/DeleteSavedAddress', { deleteSavedAddressId: own('Saved_Address__c') }, ({ body }) =>
    org.store.delete('Saved_Address__c', body.deleteSavedAddressId.Id),
  );

  org.apex.post(
    '/Mobile/RecentAddressDelete',
    { type: oneOf('Shipping', 'Billing'), websiteId: record('Website__c'), addressId: own('Recent_Address__c') },
    ({ body }) => org.store.delete('Recent_Address__c', body.addressId.Id),
  );

  org.apex.post('/Mobile/StatesList', { allowCanadianAddresses: flag, allowMexicanAddresses: flag }, ({ body }) => [
    ...usStates,
    ...(body.allowCanadianAddresses ? canadianProvinces : []),
    ...(body.allowMexicanAddresses ? mexicanStates : []),
  ]);
}

/** Addresses that are neither saved nor the account's come back under "recently used". */
export function remember(
  { store }: Org,
  user: Row<'User'>,
  type: 'Shipping' | 'Billing',
  address: Omit<StoredAddress, 'User__c' | 'Country__c'>,
): void {
  // Street line and ZIP must match exactly. City and second line don't count, so two suites at one
  // street address are the same.
  const same = (other: Pick<StoredAddress, 'Address_Line_1__c' | 'Zip__c'>) =>
    other.Address_Line_1__c === address.Address_Line_1__c && other.Zip__c === address.Zip__c;
  // The first website row must exist, because its address is read without a check.
  const [website] = store.find('Website__c');
  // Recent rows are compared within one type, so an address can be stored once for shipping and
  // once for billing. Saved rows match whatever their use.
  const known =
    website.Profit_Center_Address_1__c === address.Address_Line_1__c ||
    store.find('Saved_Address__c', (each) => each.User__c === user.Id && same(each)).length ||
    store.find('Recent_Address__c', (each) => each.User__c === user.Id && each.Type__c === type && same(each)).length ||
    store.find('PC_Customer_Account__c', (each) => same(addressOf(each))).length;
  // An address that is used again gets no new row and so keeps its old place in the list.
  if (!known) store.insert('Recent_Address__c', { ...address, Country__c: null, User__c: user.Id, Type__c: type });
}

/**
 * Renames the ship-to fields to those of a stored address, so that remember can compare an account
 * with the same function as a saved row.
 */
function addressOf(account: Row<'PC_Customer_Account__c'>) {
  return {
    Address_Line_1__c: account.Ship_To_Address_Line_1__c,
    Address_Line_2__c: account.Ship_To_Address_Line_2__c,
    City__c: account.Ship_To_Address_City__c,
    State__c: account.Ship_To_Address_State__c,
    Zip__c: account.Ship_To_Address_Zip__c,
    Country__c: account.Ship_To_Address_Country__c,
  };
}

/**
 * Users must be in the store already, since the rows are made by looping over them.
 */
export function seed({ store }: Org): void {
  store.define('Recent_Address__c');
  const place = { Address_Line_2__c: null, State__c: 'OH', Country__c: 'US' };
  // All flags start as false, and the uses given to add, spread last, switch on the ones that
  // apply.
  const nowhere = { Shipping__c: false, Billing__c: false, Default_Shipping__c: false, Default_Billing__c: false };
  for (const { Id: User__c, Username } of store.find('User')) {
    if (!/^(demo|standard)@/.test(Username)) continue;
    const add = (Nickname__c: string, street: string, city: string, zip: string, uses: Partial<typeof nowhere>) =>
      store.insert('Saved_Address__c', {
        ...place,
        ...nowhere,
        User__c,
        Nickname__c,
        Address_Line_1__c: street,
        City__c: city,
        Zip__c: zip,
        ...uses,
      });
    add('Prefab Shop', '31 Cooperage Way', 'Bellhaven', '43015', { Shipping__c: true, Default_Shipping__c: true });
    add('Riverside Yard', '1902 Levee Rd', 'Corran Falls', '43066', { Shipping__c: true });
    add('Accounts Payable', '118 Tannery Lane', 'Bellhaven', '43015', { Billing__c: true, Default_Billing__c: true });
    // Its only type is Shipping, so the recent list for billing starts empty.
    store.insert('Recent_Address__c', {
      ...place,
      User__c,
      Type__c: 'Shipping',
      Address_Line_1__c: '508 Grange Hall Rd',
      City__c: 'Pellam',
      Zip__c: '43074',
    });
  }
}
