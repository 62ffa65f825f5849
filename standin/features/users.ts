/*
 * Answers the requests by which a portal administrator lists, opens and saves the users of the
 * caller's own company, resets their passwords and searches for accounts and lists to give them.
 * The checks turn ids in the body into rows and refuse rows of another company, so handlers work
 * with rows. The local `post` wraps each route with a permission test. Saving is the longest path:
 * it collects the form's problems, writes user and contact, passes the links on, rewrites the
 * permissions and finally corrects the active account, in that order. A new user also gets a
 * password and a cart on the way.
 */
import type { FastifyInstance } from 'fastify';
import { activeCart, changeAccount, openCart } from '../carts';
import { flag, list, number, oneOf, optional, permissibleAccounts, record, shape, text } from '../checks';
import { refuse, Refusal } from '../errors';
import { companyOf } from '../lists';
import type { Call, Check, Checked, Org, Shape } from '../org';
import { permissionNames, type Records } from '../records';
import { newContact, PASSWORD } from '../seed/people';
import type { Row } from '../store';
import { link, permissionsOf, roleOf, roles, settingNames } from '../users';
import type { Role } from '../users';

/** A record of the caller's own company. */
const ofCompany =
  <N extends string>(object: N, company: (row: Row<N>, org: Org) => unknown): Check<Row<N>> =>
  (value, name, caller) => {
    // The id becomes a row first, because `company` needs the row's fields to find out whose it
    // is. Its result is compared strictly with the caller's company, and a mismatch is refused
    // with the same message for whatever reason it failed.
    const row = record(object)(value, name, caller);
    return company(row, caller.org) === companyOf(caller.org.store, caller.user.Id)
      ? row
      : refuse(`${name} is not the id of a ${object} of your company`);
  };
/**
 * The caller passes this check too, being of the same company as themselves.
 */
const colleague = ofCompany('User', (user, { store }) => companyOf(store, user.Id));
const account = ofCompany('PC_Customer_Account__c', (each) => each.Customer__c);
/**
 * A cart that is not shared makes `company` yield false, which equals no company id, so it is
 * refused just like a list of another company.
 */
const sharedList = ofCompany(
  'Cart__c',
  (cart, { store }) => cart.Catalog_Visibility__c === 'All Users' && companyOf(store, cart.Cart_Owner__c),
);

/**
 * Takes a number or a text that holds one: '250.5' becomes 250.5. A blank text is passed on as it
 * is, because `Number('')` is 0 and would turn an empty field into a limit of zero.
 */
const amount: Check<number> = (value, name, caller) =>
  number(typeof value === 'string' && value.trim() ? Number(value) : value, name, caller);

/**
 * This list drives both the checks of the contact's members and the settings that are stored, so a
 * name added here is accepted and written without further changes.
 */
const flags = [
  ...settingNames,
  'Active__c',
  'Allow_VMI_Edit__c',
  'Access_Accounts__c',
  'Share_Catalog__c',
  'Require_Approval_For_Web_Orders__c',
  'Approval_Required_All__c',
] as const;
/**
 * Everything is optional here, so that a missing name or e-mail reaches the handler and is
 * reported as a problem of the form. The cast restores the member names, which
 * `Object.fromEntries` widens to plain strings.
 */
const contactMembers = {
  Id: optional(text),
  Email: optional(text),
  FirstName: optional(text),
  LastName: optional(text),
  Phone: optional(text),
  Fax: optional(text),
  Approver__c: optional(colleague),
  Approval_Amount__c: optional(amount),
  ...(Object.fromEntries(flags.map((name) => [name, optional(flag)])) as Record<
    (typeof flags)[number],
    Check<boolean | undefined>
  >),
};

/** A company's administrators look after its users. */
export default function (_app: FastifyInstance, org: Org): void {
  /** Only for those who manage users. */
  function post<S extends Shape>(path: string, members: S, handler: (call: Call<Checked<S>>) => unknown): void {
    // The destructuring relies on a permissions row for the caller; `newUser` inserts one with
    // each user it creates.
    org.apex.post(path, members, (call) => {
      const [{ showUsers }] = org.store.find('Portal_Permissions__c', (each) => each.User__c === call.user.Id);
      if (!showUsers) throw new Refusal(403, 'INSUFFICIENT_ACCESS', 'You do not manage users');
      return handler(call);
    });
  }

  const whole = (user: Row<'User'>) => ({
    ...user,
    Contact: org.store.get('Contact', user.ContactId)!,
    Profile: org.store.get('Profile', user.ProfileId)!,
  });
  // Includes the caller and inactive users, so routes that want fewer filter the result.
  const colleagues = ({ user }: { user: Row<'User'> }) =>
    org.store.find('User', (each) => companyOf(org.store, each.Id) === companyOf(org.store, user.Id));

  post(
    '/Mobile/UserManagementList',
    { websiteId: record('Website__c'), sortBy: text, statusFilter: optional(oneOf('active', 'inactive')) },
    ({ user, body: { sortBy, statusFilter } }) => {
      // 'Contact.FirstName_DESC' gives the field 'Contact.FirstName' and the direction 'DESC'.
      // Without a match `exec` returns null, and the empty array leaves `field` undefined for the
      // test below.
      const [, field, direction] =
        /^(Username|Contact\.FirstName|IsActive|Profile\.Name)_(ASC|DESC)$/.exec(sortBy) ?? [];
      if (!field) refuse('sortBy must be a field and a direction');
      const sign = direction === 'ASC' ? 1 : -1;
      // 'Profile.Name' is no key of the object, so it falls through to the profile's name.
      // `IsActive` is compared as text: 'false' sorts before 'true', so ascending order puts
      // inactive users first.
      const key = (each: ReturnType<typeof whole>) =>
        String(
          { Username: each.Username, 'Contact.FirstName': each.Contact.FirstName, IsActive: each.IsActive }[field] ??
            each.Profile.Name,
        );
      return colleagues({ user })
        .filter((each) => !statusFilter || each.IsActive === (statusFilter === 'active'))
        .map(whole)
        .sort((a, b) => sign * key(a).localeCompare(key(b)))
        .map((each) => ({ user: each, adjustedUserName: each.Username }));
    },
  );

  post('/Mobile/GetAvailableApprovers', {}, ({ user }) =>
    colleagues({ user })
      .filter((each) => each.IsActive && roleOf(org.store, each) === 'Administrator')
      .map(({ Id, Name }) => ({ Id, Name })),
  );

  post('/Mobile/GetUser', { userId: colleague }, ({ body: { userId: user } }) => {
    const { store } = org;
    // Accounts and lists are linked to the contact, not to the user, so the rows are matched by
    // `ContactId`.
    const ofUser = (each: { Contact__c: string }) => each.Contact__c === user.ContactId;
    const { Contact } = whole(user);
    return {
      user: whole(user),
      selectedRole: roleOf(store, user),
      approvalUserName: store.get('User', Contact.Approver__c)?.Name ?? '',
      selectedAccounts: store
        .find('Contact_Account__c', ofUser)
        .map((each) => ({ ...each, Account__r: store.get('PC_Customer_Account__c', each.Account__c) })),
      selectedLists: store
        .find('Contact_Catalog__c', ofUser)
        .map((each) => ({ ...each, Catalog__r: store.get('Cart__c', each.Catalog__c) })),
    };
  });

  // Updates the user if `user.Id` is given and creates one otherwise. Problems with typed values
  // are returned as a list for the form, whereas ids that do not fit are refused outright.
  post(
    '/Mobile/SaveCustomerUser',
    {
      user: shape({ Id: optional(colleague), Contact: shape(contactMembers) }),
      selectedRole: oneOf<Role>('Administrator', 'Standard', 'Limited'),
      websiteId: record('Website__c'),
      selectedAccounts: list(shape({ Account__c: account })),
      selectedCatalogs: list(shape({ Catalog__c: sharedList })),
    },
    ({ contact: caller, body }) => {
      const { store } = org;
      const { Id: known, Contact } = body.user;
      const { Id, Approver__c, ...given } = Contact;
      if (known && Id !== known.ContactId) refuse('The Contact is not that of the user');

      // The default parameter turns absent values into '', so that `trim` and the tests below have
      // a text to work on.
      const [Email, FirstName, LastName, Phone, Fax] = [
        given.Email,
        given.FirstName,
        given.LastName,
        given.Phone,
        given.Fax,
      ].map((value = '') => value.trim());
      const problems: Record<string, string>[] = [];
      if (!FirstName || !LastName) problems.push({ name: 'First and last name are required.' });
      if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(Email)) problems.push({ email: `${Email} is not a valid email address.` });
      // An existing user keeps the user name even when the e-mail changes. A new one gets the
      // e-mail in lower case.
      const Username = known?.Username ?? Email.toLowerCase();
      if (store.find('User', (each) => each.Username === Username && each.Id !== known?.Id).length)
        problems.push({ username: `The user name ${Username} is already taken.` });
      // Nothing has been written up to here, so a form with problems leaves the store as it was.
      if (problems.length) return problems;

      // The old role must be read now, because the update below gives the user the profile of the
      // new one.
      const role = body.selectedRole;
      // A user who is no longer limited may use everything again.
      const isFreed = !!known && roleOf(store, known) === 'Limited' && role !== 'Limited';
      const named = { FirstName, LastName, Email, Phone: Phone || null, Fax: Fax || null };
      // A flag that was not sent counts as false, so a save states the whole set and is no partial
      // change: leaving out `Active__c` makes the user inactive.
      const settings = Object.fromEntries(flags.map((name) => [name, given[name] ?? false])) as Record<
        (typeof flags)[number],
        boolean
      >;
      // The order of the spreads matters: for a user who was limited, the two values of `isFreed`
      // must come after `settings` to win over a false sent by the form.
      const changes = {
        ...settings,
        ...named,
        ...(isFreed ? { Access_Accounts__c: true, Share_Catalog__c: true } : {}),
        Approver__c: Approver__c?.Id ?? null,
        Approval_Amount__c: given.Approval_Amount__c ?? null,
      };
      const [profile] = store.find('Profile', ({ Name }) => Name === roles[role]);
      const access = { Name: `${FirstName} ${LastName}`, IsActive: settings.Active__c, ProfileId: profile.Id };

      const user = known
        ? store.update('User', known.Id, { ...named, ...access })
        : newUser(
            { ...newContact, ...changes, AccountId: caller.AccountId },
            { ...named, ...access, Username, Title: null, UserType: 'PowerPartner', Portal_Search_Sort_By__c: null },
          );
      store.update('Contact', user.ContactId, changes);
      const accounts = body.selectedAccounts.map((each) => ({ Account__c: each.Account__c.Id }));
      link(store, 'Contact_Account__c', user.ContactId, accounts);
      const catalogs = body.selectedCatalogs.map((each) => ({ Catalog__c: each.Catalog__c.Id }));
      link(store, 'Contact_Catalog__c', user.ContactId, catalogs);
      const [permissions] = store.find('Portal_Permissions__c', (each) => each.User__c === user.Id);
      // A new user's row exists already, with the broad permissions of `newUser`; here it gets
      // those of the chosen role.
      store.update('Portal_Permissions__c', permissions.Id, permissionsOf(role, settings));
      // Comes last, so that the contact, links and permissions of this save are stored before the
      // permitted accounts are worked out.
      keepAccountOpen(user);
      return 'success';
    },
  );

  function newUser(contact: Records['Contact'], named: Omit<Records['User'], 'ContactId'>): Row<'User'> {
    const { store, logins } = org;
    // The contact is inserted first, since the user row has to carry its id.
    const user = store.insert('User', { ...named, ContactId: store.insert('Contact', contact).Id });
    // Grants every permission except `accountClosed`, which is the one name that restricts. The
    // row has to exist before the save handler can update it.
    const allowed = Object.fromEntries(permissionNames.map((name) => [name, name !== 'accountClosed']));
    store.insert('Portal_Permissions__c', { User__c: user.Id, ...allowed } as Records['Portal_Permissions__c']);
    logins.setPassword(user.Id, PASSWORD);
    openCart(store, user);
    return user;
  }

  /** Changes the user's active account if the user may no longer use it. */
  function keepAccountOpen(user: Row<'User'>): void {
    const { store } = org;
    const open = permissibleAccounts(org, user).filter(
      (each) => each.Status__c === 'Active' && !each.Hide_On_Portal__c,
    );
    const current = store.get('Contact', user.ContactId)?.Active_Account__c;
    // An account that is still open stays active. Otherwise the first open one takes its place, or
    // null if there is none: with A active and B and C open, the user moves to B.
    if (!open.some(({ Id }) => Id === current))
      changeAccount(store, user.ContactId, activeCart(store, user).Id, open[0]?.Id ?? null);
  }

  /** The real organisation sends an e-mail; here the password goes back to the first one. */
  post('/Mobile/ResetUserPassword', { userId: colleague }, ({ body: { userId: user } }) => {
    if (!user.IsActive) refuse('The user is not active');
    org.logins.setPassword(user.Id, PASSWORD);
    return 'success';
  });

  // Leaves out accounts that the form has selected already and those hidden on the portal. The
  // status is not considered.
  post('/Mobile/GetAccountsForSearch', { selectedAccounts: list(text) }, ({ contact, body }) =>
    org.store
      .find('PC_Customer_Account__c', (each) => each.Customer__c === contact.AccountId && !each.Hide_On_Portal__c)
      .filter(({ Id }) => !body.selectedAccounts.includes(Id))
      .map(({ Id, PC_Account_Number__c, Account_Name__c }) => ({
        identifier: Id,
        text: `${PC_Account_Number__c} - ${Account_Name__c}`,
        field1: PC_Account_Number__c,
        field2: Account_Name__c,
      })),
  );

  // Applies the visibility and company rules of `sharedList`, and wants a name as well, because
  // the name is the text shown for the result.
  post('/Mobile/GetListsForSearch', { selectedLists: list(text) }, ({ contact, body }) =>
    org.store
      .find('Cart__c', (cart) => !!cart.Catalog_Name__c && cart.Catalog_Visibility__c === 'All Users')
      .filter((cart) => companyOf(org.store, cart.Cart_Owner__c) === contact.AccountId)
      .filter(({ Id }) => !body.selectedLists.includes(Id))
      .map((cart) => ({ identifier: cart.Id, text: cart.Catalog_Name__c })),
  );
}
