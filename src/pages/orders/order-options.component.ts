/*
 * Lists what can be done with a whole order, sales order or web order, and hands the chosen action
 * on. Ordering again goes to `OrderAgain`, with the items turned into cart lines by `lineItem`;
 * the other actions open a page or modal by name and pass the order's id. Sharing alone waits for
 * its modal, because a toast depends on the result. Permissions are read once, at creation, and
 * hide entries the user may not use; sharing has no such condition.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { PageHeaderComponent } from '../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../components/rows/action-list-item.component';
import type { CartLineItemRequest } from '../../models/add-to-cart-request';
import { Messages } from '../../services/messages';
import { injectPageStack } from '../../services/navigation/page-stack';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { OrderAgain } from './order-again';

/** What the options need to know of an item, in web orders and sales orders alike. */
interface OrderedItem {
  productId?: string;
  catalogNumber?: string;
  manufacturerCode?: string;
  quantityOrdered?: number;
  customerPartNumber?: string;
  customerPartDescription?: string;
  isCustom: boolean;
}

/** What a user can do with a whole order. */
@Component({
  selector: 'order-options',
  imports: [ActionListItemComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <page-header isMidPageHeader headerText="More Options" />
    @if (permissions.allowWebOrders) {
      <action-list-item iconName="zuv-cart" title="Order Again" (itemClicked)="orderAgain()" />
    }
    @if (permissions.allowSaveCarts) {
      <action-list-item iconName="zuv-bookmark" title="Add All to My Lists" (itemClicked)="addAllToMyList()" />
    }
    <action-list-item iconName="zuv-share" title="Share Order" (itemClicked)="shareOrder()" />
    @if (permissions.canStartDiscussion) {
      <action-list-item iconName="zuv-chatbubbles" title="Start a Discussion" (itemClicked)="startDiscussion()" />
    }
  `,
})
export class OrderOptionsComponent {
  readonly orderId = input.required<string>();
  readonly kind = input.required<'salesOrder' | 'webOrder'>();
  /**
   * Ordering again turns each entry into a cart line, so notes must be left out here even though
   * `lineCount` has them.
   */
  readonly items = input.required<readonly OrderedItem[]>();
  /** Includes the notes. */
  readonly lineCount = input.required<number>();

  private readonly again = inject(OrderAgain);
  private readonly messages = inject(Messages);
  protected readonly permissions = inject(GeneralDataService).getPermissions();
  private readonly stack = injectPageStack();

  protected orderAgain(): void {
    void this.again.orderAgain(this.orderId(), this.items().map(lineItem));
  }

  protected addAllToMyList(): void {
    // A web order asks for a full-screen modal; a sales order passes no look.
    const look = this.kind() === 'webOrder' ? { cssClass: 'fullScreen' } : undefined;
    void this.stack.openModal('MyListAddPage', { idToAdd: this.orderId(), itemCount: this.lineCount() }, look);
  }

  protected async shareOrder(): Promise<void> {
    // The modal gives `orderShared` when the order went out. Closed in another way it may give
    // nothing, hence the `?.` and no toast.
    const result = await this.stack.openModal('ShareOrderPage', { orderId: this.orderId() });
    if (result?.orderShared)
      await this.messages.toast({ message: 'Your order has been shared', duration: 5000, buttons: ['OK'] });
  }

  protected startDiscussion(): void {
    // The value of `kind` is passed on unchanged as the object type, so renaming its two strings
    // would change what the discussion page gets.
    const related = { relatedObjectId: this.orderId(), relatedObjectType: this.kind() };
    void this.stack.open('DiscussionDetailPage', { new: true, ...related });
  }
}

function lineItem(item: OrderedItem): CartLineItemRequest {
  return {
    productId: item.productId,
    catalogNumber: item.catalogNumber,
    manufacturerCode: item.manufacturerCode,
    quantity: item.quantityOrdered,
    partNumber: item.customerPartNumber,
    partDescription: item.customerPartDescription,
    isCustom: item.isCustom,
  };
}
