/*
 * Fetches what the product builder offers and keeps it for the whole application. load stores the
 * promise of one request, and getWireReels builds on it but gives out a copy. The reply may lack
 * lists, so categoryOf and wireReelsOf fill the gaps before anything is stored, and the rest of
 * the builder can go through the lists without checking for them.
 */
import { Injectable, inject } from '@angular/core';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { LONG_REQUEST_TIME } from '../../services/request-time';
import type { BuilderAttribute, BuilderCategory, BuilderGroup, BuilderOffer } from './builder-records';
import type { OpenBuilder } from './open-builder';
import type { ParallelReelDefinition, SingleReelDefinition, WireReelCategory, WireReelField } from './reel-records';

/** Lists that nobody has filled don't come. */
type Sent<Item, Lists extends keyof Item> = Omit<Item, Lists> & Partial<Pick<Item, Lists>>;
type SentGroup = Sent<ParallelReelDefinition['Groups'][number], 'Fields'>;
type SentField = WireReelField & { ColorValues?: WireReelField['Values'] };

/**
 * The reply as it arrives, with the lists marked optional so that the compiler insists on filling
 * them in before the result passes as a BuilderOffer.
 */
interface Reply {
  Categories?: (Omit<BuilderCategory, 'Attributes' | 'ProductGroups'> & {
    Attributes?: Sent<BuilderAttribute, 'Values' | 'ValueIds'>[];
    ProductGroups?: Sent<BuilderGroup, 'Products'>[];
  })[];
  WireReelCategory?: Omit<WireReelCategory, 'ParallelReel' | 'SingleReel'> & {
    ParallelReel?: Omit<ParallelReelDefinition, 'Groups'> & { Groups?: SentGroup[] };
    SingleReel?: Partial<SingleReelDefinition>;
  };
}

/** What the product builder offers, the same until the application starts again. */
@Injectable({ providedIn: 'root' })
export class BuilderData {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);
  private loaded?: Promise<BuilderOffer>;
  /** The builder that was opened last, with the user's choices. */
  opened?: OpenBuilder;

  /** Asks the organisation once, and again after a failure. */
  load(): Promise<BuilderOffer> {
    // Keeps the promise and not its result, so callers who come while the request is running share
    // it. They also share the object it gives, so a change to that would be seen by all.
    this.loaded ??= this.request().catch((error) => {
      // Without this the failed promise would stay and each later call would fail the same way.
      // The error is thrown on, so those already waiting still learn of it.
      this.loaded = undefined;
      throw error;
    });
    return this.loaded;
  }

  /** A copy of the wire reels' category that a reel editor can change freely. */
  async getWireReels(): Promise<WireReelCategory | undefined> {
    // Where no wire reels came, this clones undefined, which gives undefined.
    return structuredClone((await this.load()).wireReels);
  }

  private async request(): Promise<BuilderOffer> {
    const body = { websiteId: this.generalData.getWebsite().Id, version: 2 };
    const reply = await this.backend.apex<Reply>('POST', '/ProductBuilderData', body, LONG_REQUEST_TIME);
    return {
      categories: (reply.Categories ?? []).map(categoryOf),
      wireReels: reply.WireReelCategory && wireReelsOf(reply.WireReelCategory),
    };
  }
}

/**
 * The empty lists stand before the spread, so a list that was sent replaces them: { Name: 'Size' }
 * gains empty Values and ValueIds, while filled ones stay. In the other order the defaults would
 * wipe out what came.
 */
function categoryOf({ Attributes = [], ProductGroups = [], ...category }: NonNullable<Reply['Categories']>[number]) {
  return {
    ...category,
    Attributes: Attributes.map((attribute) => ({ Values: [], ValueIds: [], ...attribute })),
    ProductGroups: ProductGroups.map((group) => ({ Products: [], ...group })),
  };
}

/**
 * Both reel definitions are present in the result even if neither was sent, since spreading
 * undefined adds nothing and each list falls back to an empty one.
 */
function wireReelsOf({ ParallelReel, SingleReel, ...category }: NonNullable<Reply['WireReelCategory']>) {
  const { RunFields, WireFields, GroundWireFields } = SingleReel ?? {};
  return {
    ...category,
    ParallelReel: {
      ...ParallelReel,
      Groups: (ParallelReel?.Groups ?? []).map((group) => ({ ...group, Fields: fieldsOf(group.Fields) })),
    },
    SingleReel: {
      ...SingleReel,
      RunFields: fieldsOf(RunFields),
      WireFields: fieldsOf(WireFields),
      GroundWireFields: fieldsOf(GroundWireFields),
    },
  };
}

/** Fields for a colour offer their colours as choices. */
function fieldsOf(fields: SentField[] = []): WireReelField[] {
  // ColorValues wins whenever it was sent, even if empty; otherwise the field keeps its own
  // Values. A field with ColorValues [{ Name: 'Red' }] thus offers Red as its choice.
  return fields.map((field) => ({ ...field, Values: field.ColorValues ?? field.Values }));
}
