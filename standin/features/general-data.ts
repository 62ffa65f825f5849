import { written } from '../apex';
import type { FastifyInstance } from 'fastify';
import { activeCart } from '../carts';
import { flag, permissibleAccounts } from '../checks';
import type { Org } from '../org';
import { vmiPermissions } from './vmi';

const NO_ACCOUNT = { Account_Name__c: 'Not Logged In' };

/** What the client knows about the signed-in user, and the accounts the user may act for. */
export default function (_app: FastifyInstance, org: Org): void {
  // The record travels as a JSON text within the JSON reply.
  org.apex.get('/Mobile/GeneralData', ({ user, contact, origin }) => {
    const { store } = org;
    const [website] = store.find('Website__c');
    const [permissions] = store.find('Portal_Permissions__c', (each) => each.User__c === user.Id);
    const [logo] = store.find('Attachment', (each) => each.ParentId === website.Id);
    const branch = store.get('Profit_Center__c', website.Primary_Profit_Center__c);
    const accounts = permissibleAccounts(org, user);
    const vmi = permissions.isVmiEnabled ? accounts.filter((account) => account.Is_Vmi_Enabled__c) : [];

    return written({
      user: { ...user, Contact: contact },
      profile: store.get('Profile', user.ProfileId),
      website,
      // Nobody has ever filled in what isn't allowed.
      permissions: Object.fromEntries(Object.entries(permissions).map(([name, flag]) => [name, flag || null])),
      colors: { Color_1__c: website.Color_1__c },
      mobileSettings: {
        Search_API_URL__c: `${origin}/search/searchv2/`,
        Search_Suggestions_API_URL__c: `${origin}/search/suggestions`,
        Category_API_URL__c: `${origin}/search/categories`,
        Frequently_Purchased_API_URL__c: `${origin}/search/frequentlypurchased`,
        Google_Analytics_API_URL__c: `${origin}/analytics/collect`,
      },
      herokuInfo: { Search_Url__c: `${origin}/search/searchv2` },
      inStockText: 'In Stock',
      outOfStockText: 'Out of Stock',
      nonStockText: 'Ships from Maker',
      leadTime: '7-10 business days',
      isCpnEnabled: true,
      defaultAccountFilterId: contact.Default_Account__c ?? '',
      activeProfitCenter: branch,
      activeCart: activeCart(store, user),
      activeAccount: store.get('PC_Customer_Account__c', contact.Active_Account__c) ?? NO_ACCOUNT,
      vmiEnabledAccountIds: vmi.map((account) => account.PC_Account_Number__c),
      vmiEnabledAccounts: vmi.map((account) => vmiPermissions(store, account)),
      websiteManufacturerSettings: [],
      suppressedAttributes: [],
      fullSiteUrl: origin,
      logoAttachmentId: logo?.Id,
      availableLimitedSettings: {
        canViewPrices: true,
        canViewListPrices: true,
        canViewStatements: true,
        canViewCreditMemos: true,
        canViewOrdersAndInvoices: true,
        canViewDiscussions: true,
      },
      userInclusions: null,
    });
  });

  org.apex.post('/Mobile/PermissibleAccounts', { filterInactive: flag }, ({ user, body }) =>
    permissibleAccounts(org, user)
      .filter((account) => !body.filterInactive || account.Status__c === 'Active')
      .map((account) => {
        const customer = org.store.get('Account', account.Customer__c);
        return { ...account, Customer__r: { ZUV_Customer_ID__c: customer?.ZUV_Customer_ID__c } };
      }),
  );
}
