import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { Messages } from '../../services/messages';
import { injectPageStack } from '../../services/navigation/page-stack';
import { BuilderOrder } from './builder-order';
import type { BuilderOrderLine } from './builder-records';
import type { OpenBuilder } from './open-builder';
import type { ReelKind } from './reel-records';
import { parallelReelSummary, singleReelSummary } from './reel-summary';

/** What the builder's own order consists of. Given the builder, it can be changed. */
@Component({
  selector: 'builder-order-contents',
  imports: [DecimalPipe, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (line of order.contents().lines; track $index) {
      @let name = line.productVariantId ? line.productVariantName : line.productName;
      <section class="row">
        @if (imageOf(line); as image) {
          <img #picture [src]="image" alt="" (error)="picture.hidden = true" />
        }
        <div class="text">
          <strong>{{ name }}</strong>
          <span class="detail">Quantity: {{ line.selectedQuantity | number }}</span>
          <span class="detail">{{ choices(line) }}</span>
          @if (line.notes) {
            <span class="detail">{{ line.notes }}</span>
          }
        </div>
        @if (builder()) {
          <button type="button" class="link" [attr.aria-label]="'Edit ' + name" (click)="editLine(line)">Edit</button>
          <button type="button" class="remove" [attr.aria-label]="'Remove ' + name" (click)="removeLine(line)">
            <ion-icon name="zuv-remove" aria-hidden="true" />
          </button>
        }
      </section>
    }
    @for (reel of reels(); track reel.id) {
      <section class="row">
        <ion-icon class="leading" name="zuv-product-builder" aria-hidden="true" />
        <div class="text">
          <strong>{{ reel.name }}</strong>
          @for (wire of reel.wires; track $index) {
            <span class="detail"
              ><b>{{ wire.heading }}</b></span
            >
            @for (text of wire.lines; track $index) {
              <span class="detail">{{ text }}</span>
            }
          }
        </div>
        @if (builder()) {
          <button
            type="button"
            class="link"
            [attr.aria-label]="'Edit ' + reel.name"
            (click)="editReel.emit({ page: editors[reel.kind], reelId: reel.id })"
          >
            Edit
          </button>
          <button
            type="button"
            class="remove"
            [attr.aria-label]="'Remove ' + reel.name"
            (click)="removeReel(reel.kind, reel.id)"
          >
            <ion-icon name="zuv-remove" aria-hidden="true" />
          </button>
        }
      </section>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .row {
      align-items: flex-start;
    }
    img {
      width: 48px;
      height: 48px;
      object-fit: contain;
    }
    .link,
    .remove {
      margin-block: -10px;
    }
  `,
})
export class OrderContentsComponent {
  readonly builder = input<OpenBuilder>();
  /** The reel has its editor in the builder, wherever this is shown. */
  readonly editReel = output<{ page: 'WireReelEditPage' | 'SingleReelEditPage'; reelId: string }>();
  readonly reelRemoved = output<string>();

  private readonly messages = inject(Messages);
  protected readonly order = inject(BuilderOrder);
  private readonly stack = injectPageStack();
  protected readonly editors = { parallel: 'WireReelEditPage', single: 'SingleReelEditPage' } as const;
  protected readonly reels = computed(() => {
    const { parallelReels, singleReels } = this.order.contents();
    const item = (kind: ReelKind, { id, reelName }: { id: string; reelName: string }) => ({ kind, id, name: reelName });
    return [
      ...parallelReels.map((reel) => ({ ...item('parallel', reel), wires: parallelReelSummary(reel) })),
      ...singleReels.map((reel) => ({ ...item('single', reel), wires: singleReelSummary(reel) })),
    ];
  });

  constructor() {
    void this.order.load();
  }

  /** As the builder shows the product now. */
  protected imageOf(line: BuilderOrderLine): string | undefined {
    return this.builder()?.find(line)?.product.Image ?? line.productImage;
  }

  protected choices({ productGroupName, selectedAttributes }: BuilderOrderLine): string {
    return [productGroupName, ...Object.values(selectedAttributes).filter(Boolean)].join(', ');
  }

  protected editLine(orderLine: BuilderOrderLine): void {
    const builder = this.builder()!;
    const chosen = builder.find(orderLine);
    const look = { cssClass: 'keypadModal', backdropDismiss: false };
    if (chosen) void this.stack.openModal('KeypadPage', { builder, chosen, orderLine }, look);
  }

  protected async removeLine(line: BuilderOrderLine): Promise<void> {
    const message = 'Are you sure you want to delete this product?';
    if (await this.messages.confirm({ message }, 'Yes, Delete', 'Cancel')) await this.order.changeLine(line);
  }

  protected async removeReel(kind: ReelKind, id: string): Promise<void> {
    const message = 'Are you sure you want to delete this reel?';
    if (!(await this.messages.confirm({ message }, 'Yes, Delete', 'Cancel'))) return;
    await this.order.deleteReel(kind, id);
    this.reelRemoved.emit(id);
  }
}
