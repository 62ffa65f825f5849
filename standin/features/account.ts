/*
 * Registers three posts by which users change their own data. The checks beside each path turn ids
 * into records before the handler runs, so handlers work on rows. Switching accounts throws a
 * `Refusal` when it is not possible, while the profile and password handlers return a list of
 * problems as a normal answer and write nothing until that list is empty.
 */
import type { FastifyInstance } from 'fastify';
import { changeAccount, recount } from '../carts';
import { optional, own, record, text } from '../checks';
import { Refusal } from '../errors';
import type { Org } from '../org';

/** What users change about themselves: the profile, the password, and the account that they act for. */
export default function (_app: FastifyInstance, org: Org): void {
  org.apex.post(
    '/Mobile/ChangeAccount',
    { newAccountId: own('PC_Customer_Account__c'), activeCartId: own('Cart__c'), websiteId: record('Website__c') },
    ({ contact, body: { newAccountId: account, activeCartId: cart } }) => {
      const { store } = org;
      // `own` proves whose cart it is, not that it is still open; a cart already closed must keep
      // the account it was closed with.
      if (cart.Status__c !== 'Active') throw new Refusal(400, 'INVALID_INPUT', 'This cart is not active any more');
      if (account.Status__c !== 'Active' || account.Hide_On_Portal__c)
        throw new Refusal(400, 'INVALID_INPUT', 'This account is not open to orders');
      changeAccount(store, contact.Id, cart.Id, account.Id);
      // `changeAccount` may have deleted quoted lines, so the amounts are brought up to date
      // before the cart is returned.
      return { currentCart: recount(store, cart.Id), activeAccount: account };
    },
  );

  org.apex.post(
    '/Mobile/UpdateProfile',
    {
      firstName: optional(text),
      lastName: optional(text),
      email: optional(text),
      phone: optional(text),
      fax: optional(text),
      defaultAccountId: optional(own('PC_Customer_Account__c')),
    },
    ({ user, contact, body }) => {
      // The names on the left must keep the order of the list. A field not given becomes an empty
      // text, so a missing name is reported and a missing phone is cleared.
      const [FirstName, LastName, Email, Phone, Fax] = [
        body.firstName,
        body.lastName,
        body.email,
        body.phone,
        body.fax,
      ].map((value = '') => value.trim());
      const problems: Record<string, string>[] = [];
      if (!FirstName) problems.push({ firstName: 'First name is required.' });
      if (!LastName) problems.push({ lastName: 'Last name is required.' });
      if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(Email)) problems.push({ email: 'Please enter a valid email address.' });
      // Both numbers may be left out, but one that is given needs 10 digits, not counting
      // punctuation. The key is lowered to match the field the client sent.
      for (const [name, number] of Object.entries({ Phone, Fax }))
        if (number && number.replace(/\D/g, '').length < 10)
          problems.push({ [name.toLowerCase()]: `${name} must have at least 10 digits.` });
      if (problems.length) return problems;

      const named = { FirstName, LastName, Email, Phone: Phone || null };
      // User and Contact hold the same details and are updated together to stay in step.
      org.store.update('User', user.Id, { ...named, Name: `${FirstName} ${LastName}`, Fax: Fax || null });
      // Leaving out the default account clears it.
      org.store.update('Contact', contact.Id, {
        ...named,
        Fax: Fax || null,
        Default_Account__c: body.defaultAccountId?.Id ?? null,
      });
      return 'success';
    },
  );

  org.apex.post(
    '/Mobile/ChangePasswordEmail',
    { newPassword: text },
    ({ user, body: { newPassword } }) => {
      const problems: string[] = [];
      if (newPassword.length < 8) problems.push('Your password must be at least 8 characters long.');
      // The three patterns ask for a digit, a letter of any script, and a character that is
      // neither of these nor a space.
      if (![/\d/, /\p{L}/u, /[^\p{L}\d\s]/u].every((kind) => kind.test(newPassword)))
        problems.push('Your password must be a mix of numbers, letters, and symbols.');
      // This has to be asked before `setPassword`, after which the new password would fit.
      if (org.logins.passwordFits(user.Id, newPassword)) problems.push('You cannot use an old password again.');
      if (problems.length) return problems;
      org.logins.setPassword(user.Id, newPassword);
      return 'success';
    },
    { secret: true },
  );
}
