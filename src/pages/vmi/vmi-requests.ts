/*
 * Puts the questions and changes of the managed stock pages to the backend as POST requests.
 * Reading goes straight through `post`. Changes go through `Changes` instead, with one function
 * that sends and one that reads the stock or the settings again, so that a lost reply can be
 * settled by what is there now. These second looks go over all pages that match a product's
 * catalog number and compare limits as numbers, since a product may come back written differently
 * from how it was sent.
 */
import { Injectable, inject } from '@angular/core';
import type { AccountSummary } from '../../models/account-summary';
import { StringUtil } from '../../models/string-util';
import type { VmiAccount } from '../../models/vmi-account';
import type { VmiTransactionSettings } from '../../services/kept/vmi-cache';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { BackendClient } from '../../services/organisation/backend-client';
import { Changes } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { everyPage } from '../stock-work/tool-register';
import { productKey } from '../stock-work/work-records';
import type { VmiOrderContent, VmiProduct, VmiProductFilter } from '../stock-work/work-records';
import { WorkRequests } from '../stock-work/work-requests';
import { ProductsRefused } from './product-request/requested-product';
import type { ProductProblems, VmiProductRequestLine } from './product-request/requested-product';
import { nameOf } from './vmi-product.component';

/** What the pages for managed stock ask the organisation. */
@Injectable({ providedIn: 'root' })
export class VmiRequests {
  private readonly backend = inject(BackendClient);
  private readonly changes = inject(Changes);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly work = inject(WorkRequests);

  // Accounts and products

  getVmiPermissions(pcLocationNumber: string, customerId: unknown, pcAccountNumber: string): Promise<VmiAccount> {
    return this.post('/Mobile/GetVmiPermissions', { pcLocationNumber, customerId, pcAccountNumber });
  }

  /** Null for an account without default values. */
  async retrieveVmiTransactionSettings(accountId: string): Promise<VmiTransactionSettings | null> {
    const settings = await this.post<Partial<VmiTransactionSettings> | null>('/Mobile/VMISettingsRetrieve', {
      accountId,
    });
    // The id comes last, so the one asked for wins over any in the reply.
    return settings ? { ...settings, pcAccountId: accountId } : null;
  }

  /** One page of an account's products. */
  async getVmiProducts(accountNumber: string, filter: VmiProductFilter): Promise<VmiProduct[]> {
    const customerId = await this.work.findCustomerId();
    const reply = await this.post<{ VMIProducts?: VmiProduct[] } | null>('/Mobile/GetVmiProducts', {
      locationId: this.work.locationNumber(),
      accountId: accountNumber,
      customerId,
      websiteId: this.generalData.getWebsite().Id,
      serializedFilter: JSON.stringify(filter),
    });
    return reply?.VMIProducts ?? [];
  }

  /** The product with this code, if the account's stock has it. */
  async lookupVmiProduct(sku: string, accountNumber: string): Promise<VmiProduct | undefined> {
    const customerId = await this.work.findCustomerId();
    const body = { customerId, locationId: this.work.locationNumber(), accountId: accountNumber, sku };
    return (await this.post<{ vmiProduct?: VmiProduct } | null>('/Mobile/LookupVmiProduct', body))?.vmiProduct;
  }

  /** Whether an order names products by codes that its account's stock doesn't have. */
  async hasUnknownProducts({ products, accountNumber }: VmiOrderContent): Promise<boolean> {
    // A product with a `VMIProductId` counts as known and is not looked up.
    const unverified = products.filter(({ VMIProductId }) => !VMIProductId);
    // One failed lookup fails the whole check, so a lost connection is not taken for an unknown
    // product. Without unverified products the answer is false.
    const answers = await Promise.all(unverified.map(({ sku }) => this.lookupVmiProduct(sku, accountNumber)));
    return answers.some((product) => !product);
  }

  /** Saves a product's limits and the customer's number for it, and gives the product as it is then. */
  updateVmiQuantity(product: VmiProduct, account: AccountSummary): Promise<VmiProduct> {
    // Undefined becomes null because `JSON.stringify` leaves out undefined properties: an emptied
    // maximum would otherwise not be sent at all.
    const { MinimumQty = null, MaximumQty = null, CusPartNum = null } = product;
    const { FirstName, LastName } = this.generalData.getUser();
    // Missing, null and 0 count as the same limit, '5' equals 5, and blanks around the customer's
    // number don't matter: 'FEC-7 ' is saved once the stock has 'FEC-7'. A stricter comparison
    // would report such a save as failed after a lost reply.
    const isSaved = (each: VmiProduct) =>
      Number(each.MinimumQty ?? 0) === Number(MinimumQty) &&
      Number(each.MaximumQty ?? 0) === Number(MaximumQty) &&
      (each.CusPartNum ?? '').trim() === (CusPartNum ?? '').trim();
    // The reply may leave out what was saved.
    const take = (updated: VmiProduct) => ({ ...product, ...updated });
    return this.changes.set({
      about: `managed stock of ${account.id ?? ''}: ${productKey(product)}`,
      content: [MinimumQty, MaximumQty, CusPartNum],
      send: async () => {
        const updated = await this.post<VmiProduct | null>('/Mobile/UpdateVMIQuantities', {
          product: JSON.stringify({ ...product, MinimumQty, MaximumQty, CusPartNum }), // null where it was emptied
          pcAccountId: account.id,
          websiteId: this.generalData.getWebsite().Id,
          usersName: `${FirstName ?? ''} ${LastName ?? ''}`,
        });
        // An empty reply doesn't show that anything was saved, so it counts as a failure.
        if (!updated) throw new Error('The product was not saved');
        return take(updated);
      },
      // Undefined means that the save can't be confirmed: the product is gone or has other values.
      find: async () => {
        const now = await this.readProduct(product, account);
        return now && isSaved(now) ? take(now) : undefined;
      },
      late: () => {
        this.events.publish('stock:changed:late');
        void this.messages.savedLate(nameOf(product));
      },
    });
  }

  /** The product as it is now, if it is still looked after. */
  async readProduct(product: VmiProduct, { pcAccountNumber }: AccountSummary): Promise<VmiProduct | undefined> {
    // The catalog number narrows the search, `productKey` decides. The account must have its
    // number, which the `!` merely asserts.
    const found = await this.findProducts(pcAccountNumber!, product.CatalogNumber);
    return found.find((each) => productKey(each) === productKey(product));
  }

  /**
   * Asks for further products in an account's stock. Fails with `ProductsRefused` where something is wrong with them.
   * `form` is where they were entered.
   */
  async submitVmiProductRequest(form: object, lines: VmiProductRequestLine[], accountNumber: string): Promise<void> {
    // Whatever is neither empty nor 'success' is taken for the problems of the products and
    // thrown, so returning means that the request was accepted.
    const send = async (wanted: VmiProductRequestLine[]) => {
      const customerId = await this.work.findCustomerId();
      const reply = await this.post<'success' | ProductProblems | null>('/Mobile/NewVmiProduct', {
        serializedQuickLines: JSON.stringify(wanted),
        locationId: this.work.locationNumber(),
        customerId,
        accountNumber,
      });
      if (!reply) throw new Error('The products were not requested');
      if (reply !== 'success') throw new ProductsRefused(reply);
      return reply;
    };
    // A line is missing if its product isn't stocked or has other limits: a request for at most 5
    // stays missing while the stock says 9. The positions in `stocked` match those in `lines`,
    // since `Promise.all` keeps the order.
    const findMissing = async () => {
      const stocked = await Promise.all(lines.map((line) => this.findStocked(accountNumber, line)));
      return lines.filter((line, at) => !stocked[at] || !isAsWanted(stocked[at], line));
    };
    await this.changes.create<'success', boolean>({
      about: `new products for the managed stock of ${accountNumber}`,
      what: 'your product request was sent',
      content: lines,
      // What is stocked already is refused.
      before: async () => {
        // Looks for the products alone, not at their limits. One that was there before is enough
        // for `find` to confirm nothing, since finding it afterwards doesn't show that this
        // request arrived.
        const stocked = await Promise.all(lines.map((line) => this.findStocked(accountNumber, line)));
        return stocked.some(Boolean);
      },
      send: () => send(lines),
      find: async (isRefused) => (isRefused || (await findMissing()).length ? undefined : 'success'),
      form,
      // Asked for A and B while A is stocked as wanted, it sends B alone, as A would be refused.
      // With nothing missing it succeeds without a request.
      amend: async () => {
        const missing = await findMissing();
        return missing.length ? send(missing) : 'success';
      },
      late: () => {
        const names = lines.map(({ catalogNumber }) => catalogNumber).join(', ');
        void this.messages.alert({ message: `Thank you, we have received your request for ${names}.` });
      },
    });
  }

  /**
   * The number alone isn't enough, as another maker may use it too. Case and surrounding blanks
   * are ignored, so a typed 'a' finds 'A'.
   */
  private async findStocked(accountNumber: string, line: VmiProductRequestLine): Promise<VmiProduct | undefined> {
    const found = await this.findProducts(accountNumber, line.catalogNumber);
    return found.find(
      (each) =>
        StringUtil.lowercaseEqualsTrim(each.CatalogNumber, line.catalogNumber) &&
        StringUtil.lowercaseEqualsTrim(each.MfrCode, line.mfrCode),
    );
  }

  /**
   * Reads 100 products at a time. Without a catalog number the filter lacks that property and
   * nothing narrows the search.
   */
  private findProducts(accountNumber: string, catalogNumber?: string): Promise<VmiProduct[]> {
    return everyPage(
      ({ pageNumber: pageNo, pageSize }) => this.getVmiProducts(accountNumber, { pageNo, pageSize, catalogNumber }),
      100,
    );
  }

  async saveVmiTransactionSettings(settings: VmiTransactionSettings, late: () => void): Promise<void> {
    const { pcAccountId: accountId, jobName, poNumber, employeeNumber, notes } = settings;
    const values = { jobName, poNumber, employeeNumber, notes };
    // Null, missing and blank values give the same text: ' J ' as job name and nothing else
    // becomes ["J","","",""]. So an account without settings equals one whose settings were all
    // emptied.
    const textOf = (each: Partial<VmiTransactionSettings>) =>
      JSON.stringify(
        [each.jobName, each.poNumber, each.employeeNumber, each.notes].map((value) => (value ?? '').trim()),
      );
    await this.changes.set<unknown>({
      about: `defaults of ${accountId}`,
      content: values,
      send: () =>
        this.post('/Mobile/VMISettingsSave', { accountId, saveSetting: true, ...values, additionalEmails: null }),
      find: async () => {
        const saved = await this.retrieveVmiTransactionSettings(accountId);
        // False has to become undefined, which is how `find` says that nothing was confirmed.
        return textOf(saved ?? {}) === textOf(values) || undefined;
      },
      late,
    });
  }

  private post<Reply>(path: string, body: object): Promise<Reply> {
    return this.backend.apex('POST', path, body);
  }
}

/**
 * Unlike in `updateVmiQuantity`, a missing limit never matches, since `Number(undefined)` is NaN;
 * null counts as 0.
 */
function isAsWanted({ MinimumQty, MaximumQty }: VmiProduct, { minimumQty, maximumQty }: VmiProductRequestLine) {
  return Number(MinimumQty) === minimumQty && Number(MaximumQty) === maximumQty;
}
