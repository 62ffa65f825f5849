/*
 * Keeps the composed wire reels in the cache as two lists, one for each kind, under keys that end
 * in the user's id. Reading goes through read and changing through change, so a list that was
 * never stored counts as empty in both. A reel is identified by its id within its kind.
 */
import { Injectable, inject } from '@angular/core';
import { CacheStore } from '../../services/kept/cache-store';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import type { ReelKind, StoredReels } from './reel-records';

/**
 * The user's id is appended, so an id of 42 would give PARALLEL_REELS42. Reels already stored are
 * found only as long as these texts stay the same.
 */
const keys: Record<ReelKind, string> = { parallel: 'PARALLEL_REELS', single: 'SINGLE_REELS' };

/** The wire reels that the user has composed. They stay on this device until they are ordered. */
@Injectable({ providedIn: 'root' })
export class ReelStore {
  private readonly cache = inject(CacheStore);
  private readonly generalData = inject(GeneralDataService);

  async read<Kind extends ReelKind>(kind: Kind): Promise<StoredReels[Kind][]> {
    return (await this.cache.read<StoredReels[Kind][]>(this.key(kind))) ?? [];
  }

  async hasReels(): Promise<boolean> {
    const reels = await Promise.all([this.read('parallel'), this.read('single')]);
    return reels.flat().length > 0;
  }

  async find<Kind extends ReelKind>(kind: Kind, id: string): Promise<StoredReels[Kind] | undefined> {
    return (await this.read(kind)).find((reel) => reel.id === id);
  }

  /** In place of the one with its id. */
  async keep<Kind extends ReelKind>(kind: Kind, reel: StoredReels[Kind]): Promise<void> {
    await this.change(kind, (reels) => {
      // A known reel keeps its position in the list, and a new one goes to the end. Both ways
      // build a new array and leave the one from the cache unchanged.
      const at = reels.findIndex(({ id }) => id === reel.id);
      return at < 0 ? [...reels, reel] : reels.with(at, reel);
    });
  }

  /**
   * Ids that are not in the list are ignored.
   */
  async delete(kind: ReelKind, ...ids: string[]): Promise<void> {
    await this.change(kind, (reels) => reels.filter(({ id }) => !ids.includes(id)));
  }

  /**
   * Removes both kinds, but only for the current user.
   */
  async clear(): Promise<void> {
    await this.cache.remove({ keys: [this.key('parallel'), this.key('single')] });
  }

  private async change<Kind extends ReelKind>(
    kind: Kind,
    change: (reels: StoredReels[Kind][]) => StoredReels[Kind][],
  ): Promise<void> {
    await this.cache.change<StoredReels[Kind][]>(this.key(kind), (reels) => change(reels ?? []));
  }

  private key(kind: ReelKind): string {
    return keys[kind] + this.generalData.getUserId();
  }
}
