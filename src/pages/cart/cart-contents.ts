import { Injectable, computed, inject, signal } from '@angular/core';
import { invalidProductsText } from '../../models/cart';
import type { CartReply, Discount, LotGroups, LsiCartLine } from '../../models/cart';
import type { Cart } from '../../models/general-data';
import { shippingOptionsOf } from '../../models/shipping-matrix-entry-wrapper';
import type { ShippingMatrixEntryWrapper } from '../../models/shipping-matrix-entry-wrapper';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { CheckoutDraft } from '../checkout/checkout-draft';
import type { OrderDetails } from '../checkout/checkout-draft';
import { CartLines } from './cart-lines';
import { hasItemWithNoPrice, requiresApproval } from './cart-rules';
import { LineActions } from './line-actions';

/** What the shopping cart shows: the last reply, with what the user has done since. */
@Injectable()
export class CartContents {
  private readonly actions = inject(LineActions);
  private readonly draft = inject(CheckoutDraft);
  private readonly generalData = inject(GeneralDataService);

  readonly loaded = signal(false);
  readonly lines = new CartLines();
  readonly lots = signal<LotGroups>({});
  readonly invalidProducts = signal('');
  private readonly anyItemsHidePrice = signal(false);

  readonly shippingOptions = signal<readonly ShippingMatrixEntryWrapper[]>([]);
  /** The active cart with the carrier last entered, and without a shipping option that is no longer offered. */
  readonly cart = computed<Cart>(() => {
    const active = this.generalData.getActiveCart();
    const { carrierName = active.Carrier__c, carrierAccountNumber = active.Carrier_Account_Number__c } =
      this.draft.details();
    const carrier = {
      Carrier__c: carrierName ?? undefined,
      Carrier_Account_Number__c: carrierAccountNumber ?? undefined,
    };
    const cart = { ...active, ...carrier };
    const isOffered = this.shippingOptions().some((option) => option.id === cart.Shipping_Matrix_Entry__c);
    return isOffered ? cart : { ...cart, Shipping_Matrix_Entry__c: undefined };
  });
  readonly shippingOption = computed(() =>
    this.shippingOptions().find((option) => option.id === this.cart().Shipping_Matrix_Entry__c),
  );
  /** The customer's own account with a carrier can be used. */
  readonly takesCarrier = computed(
    () =>
      !!this.generalData.getPermissions().allowCarrierNumbers &&
      !!this.shippingOption()?.allowCustomerCarrierAccountNumbers,
  );

  /** A card is charged at once: every price has to be known, and nobody may still have to approve. */
  readonly paymentMethods = computed(() => {
    const lines = this.lines.all();
    const [profile, contact] = [this.generalData.getProfile().Name, this.generalData.getContact()];
    const allowsCard =
      this.generalData.getPermissions().allowCreditCardPayment &&
      !this.anyItemsHidePrice() &&
      !hasItemWithNoPrice(lines) &&
      !requiresApproval(profile, contact, this.cart().Subtotal__c, lines);
    return allowsCard ? ['On Account', 'Credit Card'] : ['On Account'];
  });

  readonly discounts = signal<readonly Discount[]>([]);
  readonly discount = computed(() => this.discounts().find((discount) => discount.Id === this.cart().Discount__c));

  take(reply: CartReply): void {
    this.lines.take(reply.lsiCartLines);
    this.shippingOptions.set(shippingOptionsOf(reply.shippingMatrixEntryWrappers));
    this.anyItemsHidePrice.set(!!reply.anyItemsHidePrice);
    this.invalidProducts.set(invalidProductsText(reply.invalidProducts));
    this.lots.set(reply.quoteItemsMap ?? {});
    this.loaded.set(true);
    this.actions.store(reply.currentCart);
    this.draft.begin(reply.currentCart.Id, this.generalData.getActiveAccount()?.Id);
  }

  /** After a change of the lines or choices; call it when the lines are up to date. */
  takeChange(cart: Cart, options = this.shippingOptions()): void {
    this.shippingOptions.set(options);
    this.anyItemsHidePrice.set(this.lines.all().some((line) => line.showPrices !== true));
    this.actions.store(cart);
  }

  typeCarrier(entered: Pick<OrderDetails, 'carrierName' | 'carrierAccountNumber'>): void {
    this.draft.change(entered);
  }

  /** After the cart has been stored with these lines and what was typed beside them. */
  takeStored(cart: Cart, lines: readonly LsiCartLine[]): void {
    for (const { cartLine } of lines) this.lines.saved(cartLine.Id, cartLine.Quantity_Ordered__c);
    this.typeCarrier({ carrierName: undefined, carrierAccountNumber: undefined });
    this.actions.store(cart);
  }
}
