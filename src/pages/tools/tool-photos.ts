import { Injectable, inject } from '@angular/core';
import { orNothing } from '../../services/request-time';
import type { ListedTool, VmiToolImage } from '../stock-work/tool-records';
import { ToolRequests } from './tool-requests';

/** So few that the user's own requests get through between them. */
const AT_ONCE = 3;
const MOST_KEPT = 150;

/** Fetches photos of tools as they come into sight, and keeps the latest ones. */
@Injectable({ providedIn: 'root' })
export class ToolPhotos {
  private readonly requests = inject(ToolRequests);
  private readonly kept = new Map<string, VmiToolImage>();
  private readonly waiting: (() => void)[] = [];
  private running = 0;

  /** Undefined without a photo, or if it can't be had. One that is no longer wanted is not asked for. */
  async find(
    { toolImage, toolImageId }: Partial<ListedTool>,
    unwanted?: AbortSignal,
  ): Promise<VmiToolImage | undefined> {
    if (toolImage?.image) return toolImage;
    if (!toolImageId) return undefined;
    if (!this.kept.has(toolImageId)) await this.inTurn(() => this.fetch(toolImageId, unwanted));
    return this.kept.get(toolImageId);
  }

  /** For a tool that has got a new one. */
  forget({ toolImageId }: Partial<ListedTool>): void {
    if (toolImageId) this.kept.delete(toolImageId);
  }

  private async fetch(id: string, unwanted?: AbortSignal): Promise<void> {
    if (unwanted?.aborted || this.kept.has(id)) return;
    const photo = await orNothing(this.requests.getVmiToolImage(id));
    if (!photo) return;
    this.kept.set(id, photo);
    if (this.kept.size > MOST_KEPT) this.kept.delete(this.kept.keys().next().value!);
  }

  private async inTurn(work: () => Promise<void>): Promise<void> {
    if (this.running >= AT_ONCE) await new Promise<void>((go) => this.waiting.push(go));
    else this.running++;
    try {
      await work();
    } finally {
      const next = this.waiting.shift();
      if (next) next();
      else this.running--;
    }
  }
}
