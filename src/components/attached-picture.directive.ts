import { Directive, effect, inject, input, linkedSignal, resource, signal } from '@angular/core';
import { fileIdIn } from '../models/file-address';
import { logFault } from '../services/backend-error';
import { BackendClient } from '../services/organisation/backend-client';

/**
 * A picture that may be attached to one of the organisation's records. Its address wants the cookie of the
 * organisation's own pages. The installed app has none, nor has a browser that blocks other sites' cookies: there, its
 * content comes with the user's token.
 */
@Directive({
  selector: 'img[attached]',
  host: {
    '[src]': 'fetched() ?? src()',
    '[style.visibility]': "content.isLoading() ? 'hidden' : null",
    '(error)': 'hasFailed.set(true)',
  },
})
export class AttachedPictureDirective {
  readonly src = input.required<string>();

  private readonly backend = inject(BackendClient);
  protected readonly hasFailed = linkedSignal({ source: this.src, computation: () => false });
  protected readonly content = resource({
    params: () => (this.hasFailed() ? fileIdIn(this.src()) : undefined),
    loader: ({ params: id }) => this.backend.attachment(id).catch(logFault),
  });
  protected readonly fetched = signal<string | undefined>(undefined);

  constructor() {
    effect((onCleanup) => {
      const content = this.content.value();
      const address = content && URL.createObjectURL(content);
      this.fetched.set(address);
      if (address) onCleanup(() => URL.revokeObjectURL(address));
    });
  }
}
