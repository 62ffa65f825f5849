import { Injectable, inject } from '@angular/core';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { LONG_REQUEST_TIME } from '../../services/request-time';
import type { BuilderCategory, BuilderOffer } from './builder-records';
import type { OpenBuilder } from './open-builder';
import type { WireReelCategory, WireReelField } from './reel-records';

interface Reply {
  Categories: BuilderCategory[];
  WireReelCategory?: WireReelCategory;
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
    this.loaded ??= this.request().catch((error) => {
      this.loaded = undefined;
      throw error;
    });
    return this.loaded;
  }

  /** A copy of the wire reels' category that a reel editor can change freely. */
  async getWireReels(): Promise<WireReelCategory | undefined> {
    return structuredClone((await this.load()).wireReels);
  }

  private async request(): Promise<BuilderOffer> {
    const body = { websiteId: this.generalData.getWebsite().Id, version: 2 };
    const reply = await this.backend.apex<Reply>('POST', '/ProductBuilderData', body, LONG_REQUEST_TIME);
    return { categories: reply.Categories, wireReels: reply.WireReelCategory && withColors(reply.WireReelCategory) };
  }
}

/** Fields for a colour offer their colours as choices. */
function withColors(wireReels: WireReelCategory): WireReelCategory {
  const { RunFields = [], WireFields = [], GroundWireFields = [] } = wireReels.SingleReel ?? {};
  const groups = (wireReels.ParallelReel?.Groups ?? []).map((group) => group.Fields);
  const fields: (WireReelField & { ColorValues?: WireReelField['Values'] })[] = [
    ...groups.flat(),
    ...RunFields,
    ...WireFields,
    ...GroundWireFields,
  ];
  for (const field of fields) if (field.ColorValues) field.Values = field.ColorValues;
  return wireReels;
}
