import { Injectable, computed, inject, signal } from '@angular/core';
import type { Address } from '../../models/address';
import type { ShippingMatrixEntryWrapper } from '../../models/shipping-matrix-entry-wrapper';
import { Draft } from '../../services/draft';
import { CacheStore } from '../../services/kept/cache-store';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import type { DeliveryDetails } from '../shipping/delivery-details';
import type { BuilderOrderLine } from './builder-records';
import type { ReelKind, StoredParallelReel, StoredSingleReel } from './reel-records';
import { ReelStore } from './reel-store';

export interface OrderContents {
  lines: BuilderOrderLine[];
  parallelReels: StoredParallelReel[];
  singleReels: StoredSingleReel[];
}

export interface BuilderOrderDetails extends DeliveryDetails {
  shippingAddress: Address;
  shippingOption: ShippingMatrixEntryWrapper;
  email: string;
  /** Who else is told of the order, as typed. */
  recipients: string;
  orderedBy: string;
}

/** Where an order of the builder's own goes, and how. It belongs to the page on which that order begins. */
export class BuilderOrderDraft extends Draft<BuilderOrderDetails> {}

/** Days are texts like 2024-12-31. */
export interface BuilderQuoteAnswers {
  name: string;
  phone: string;
  email: string;
  fax: string;
  additionalEmails: string;
  poNumber: string;
  isRelatedToJob: boolean;
  jobName: string;
  orderRequiredByDate: string;
  quoteExpectedDate: string;
  notes: string;
}

const NOTHING: OrderContents = { lines: [], parallelReels: [], singleReels: [] };

/** What the builder keeps on this device for an order or a quote request of its own, apart from the cart. */
@Injectable({ providedIn: 'root' })
export class BuilderOrder {
  private readonly cache = inject(CacheStore);
  private readonly generalData = inject(GeneralDataService);
  private readonly reels = inject(ReelStore);
  private readonly read = signal(NOTHING);
  readonly contents = this.read.asReadonly();
  readonly count = computed(() => {
    const { lines, parallelReels, singleReels } = this.contents();
    return lines.reduce((sum, line) => sum + line.selectedQuantity, parallelReels.length + singleReels.length);
  });

  /** Tells this order from the next one. */
  current = {};

  /** What was entered for a quote request and not sent yet. */
  answers?: BuilderQuoteAnswers;

  async load(): Promise<void> {
    const [lines, parallelReels, singleReels] = await Promise.all([
      this.cache.read<BuilderOrderLine[]>(this.key),
      this.reels.read('parallel'),
      this.reels.read('single'),
    ]);
    this.read.set({ lines: lines ?? [], parallelReels, singleReels });
  }

  /** Gives the line another quantity and note, or with none takes it out. */
  async changeLine(line: BuilderOrderLine, change?: Pick<BuilderOrderLine, 'selectedQuantity' | 'notes'>) {
    const [known, changed] = [JSON.stringify(line), change ? [{ ...line, ...change }] : []];
    await this.cache.change<BuilderOrderLine[]>(this.key, (lines) => {
      const at = (lines ?? []).findIndex((each) => JSON.stringify(each) === known);
      return at < 0 ? (lines ?? []) : lines!.toSpliced(at, 1, ...changed);
    });
    await this.load();
  }

  async deleteReel(kind: ReelKind, id: string): Promise<void> {
    await this.reels.delete(kind, id);
    await this.load();
  }

  /** After it has been sent. */
  async clear(): Promise<void> {
    await Promise.all([this.cache.remove({ keys: [this.key] }), this.reels.clear()]);
    this.read.set(NOTHING);
    this.current = {};
    this.answers = undefined;
  }

  private get key(): string {
    return `myOrderLines${this.generalData.getUserId()}`;
  }
}
