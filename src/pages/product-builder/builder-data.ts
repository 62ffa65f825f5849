import { Injectable, inject } from '@angular/core';
import type { SObject } from '../../models/general-data';
import { StringUtil } from '../../models/string-util';
import { BackendClient } from '../../services/backend-client';
import { GeneralDataService } from '../../services/general-data.service';
import { LONG_REQUEST_TIME } from '../../services/request-time';

export interface ProductBuilderData extends SObject {
  Categories: SObject[];
}

/** What the product builder offers, the wire reels among its categories. */
@Injectable({ providedIn: 'root' })
export class BuilderData {
  private readonly backend = inject(BackendClient);
  private readonly generalData = inject(GeneralDataService);
  private loaded?: Promise<ProductBuilderData>;

  /** Asks the organisation once, and again after a failure. */
  load(): Promise<ProductBuilderData> {
    this.loaded ??= this.request().catch((error) => {
      this.loaded = undefined;
      throw error;
    });
    return this.loaded;
  }

  /** A copy of the wire reels' category that a reel editor can change freely. */
  async getWireReels(): Promise<SObject | undefined> {
    const { Categories: categories } = await this.load();
    return structuredClone(categories.find(({ Name }) => StringUtil.lowercaseEquals(Name, 'Wire Reels')));
  }

  private async request(): Promise<ProductBuilderData> {
    const body = { websiteId: this.generalData.getWebsite().Id, version: 2 };
    return reshape(await this.backend.apex('POST', '/ProductBuilderData', body, LONG_REQUEST_TIME));
  }
}

/** Puts the wire reels, which come apart, among the categories; colour fields offer their colours as choices. */
function reshape({ WireReelCategory: wireReels, ...data }: SObject): ProductBuilderData {
  const { RunFields, WireFields, GroundWireFields } = wireReels.SingleReel;
  const groups: SObject[][] = wireReels.ParallelReel.Groups.map((group: SObject) => group['Fields']);
  for (const field of [...groups, RunFields, WireFields, GroundWireFields].flat())
    if (field.ColorValues) field.Values = field.ColorValues;
  return { ...data, Categories: [...data['Categories'], wireReels] };
}
