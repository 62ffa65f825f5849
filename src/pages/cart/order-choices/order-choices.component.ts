/*
 * Applies the user's choices of payment, shipping and discount to the active cart. Each choice
 * goes to the backend first, under a loading message, and the shared cart contents take the change
 * after a good answer, so a failure stores nothing here. Payment and shipping replies carry the
 * new cart, while a discount reply is just a status and the cart is read again.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { Discount } from '../../../models/cart';
import { StringUtil } from '../../../models/string-util';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { chooseShipping } from '../../shipping/choose-shipping';
import { CartContents } from '../cart-contents';
import { CartRequests } from '../cart-requests';
import { DiscountCodeComponent } from '../discount-code/discount-code.component';
import { LineActions } from '../line-actions';

/** How the order is paid and shipped, and the discount code. */
@Component({
  selector: 'order-choices',
  imports: [DiscountCodeComponent, IonIcon, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './order-choices.component.html',
  styleUrl: './order-choices.component.scss',
})
export class OrderChoicesComponent {
  private readonly actions = inject(LineActions);
  /**
   * Comes from the ion-content around this component, so it cannot be created outside one.
   */
  private readonly content = inject(IonContent);
  protected readonly contents = inject(CartContents);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly requests = inject(CartRequests);
  private readonly stack = injectPageStack();

  /**
   * Read once on creation, unlike the computed values below.
   */
  protected readonly sitePhone = this.generalData.getWebsite().Phone__c;
  protected readonly canOrder = computed(
    () => !!this.generalData.getActiveAccount()?.Id && this.generalData.getPermissions().allowWebOrders,
  );
  /**
   * An empty cart gives true as well, since every holds for no lines.
   */
  protected readonly allCartLinesFromQuote = computed(() =>
    this.contents.lines.all().every((line) => line.cartLine.Sales_Quote__c),
  );

  protected async updatePaymentMethod(method: string): Promise<void> {
    const { Id, Payment_Method__c: current } = this.contents.cart();
    if (method === current) return;
    // tellUnsaved returns undefined, so after a failure there is no result and nothing is taken
    // into the contents.
    const result = await this.messages
      .whileLoading('Updating payment…', () => this.requests.updatePaymentMethod(Id, method))
      .catch((error) => this.actions.tellUnsaved(error));
    if (result) this.contents.takeChange(result.cart, result.shippingMatrixEntryWrappers);
  }

  protected async showShippingOptions(): Promise<void> {
    const option = await chooseShipping(this.stack, {
      shippingOptions: this.contents.shippingOptions(),
      currentOption: this.contents.shippingOption(),
      showPrices: StringUtil.lowercaseEquals(this.contents.cart().Payment_Method__c, 'Credit Card'),
    });
    if (!option) return;
    const cart = await this.messages
      .whileLoading('Updating shipping…', () => this.requests.updateShippingMethod(option.id))
      .catch((error) => this.actions.tellUnsaved(error));
    if (!cart) return;
    // The typed carrier is dropped once the backend has accepted an option that takes no customer
    // account number; after a failure it stays.
    if (!option.allowCustomerCarrierAccountNumbers)
      this.contents.typeCarrier({ carrierName: null, carrierAccountNumber: null });
    this.contents.takeChange(cart);
  }

  protected async applyDiscount(discount: Discount): Promise<void> {
    const apply = () => this.requests.applyCartDiscount(this.contents.cart().Id, discount.Id);
    if (!(await this.changeDiscount('Applying discount…', apply)))
      await this.messages.alert({ header: 'Error', message: 'There was an error applying the discount.' });
  }

  protected async removeDiscount(): Promise<void> {
    const remove = () => this.requests.removeCartDiscount(this.contents.cart().Id);
    if (await this.changeDiscount('Removing discount…', remove)) await this.content.scrollToBottom();
    else await this.messages.alert({ header: 'Error', message: 'There was an error removing the discount.' });
  }

  /**
   * Gives true only when the change answered 'success' and the cart was read back. Any other
   * answer skips the read, and an error in either request is turned into undefined, so the callers
   * show one message for all these cases. Both requests run under the same loading message.
   */
  private async changeDiscount(indicator: string, change: () => Promise<string>): Promise<boolean> {
    const reply = await this.messages
      .whileLoading(indicator, async () => ((await change()) === 'success' ? this.requests.retrieveCart() : undefined))
      .catch(() => undefined);
    if (reply) this.contents.take(reply);
    return !!reply;
  }
}
