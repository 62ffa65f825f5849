import { Injectable, inject } from '@angular/core';
import { formatAmount, priceUnitText } from '../../models/amount';
import type { LsiCartLine } from '../../models/cart';
import { Messages } from '../messages';
import { GeneralDataService } from './general-data.service';

/** Catalog prices name their unit by a code, stored costs by a text. */
const codeSizes: Record<string, number> = { c: 100, m: 1000 };
const nameSizes: Record<string, number> = { 'per hundred': 100, 'per thousand': 1000 };

function extend(price: unknown, size = 1, quantity: unknown): number | null {
  const total = (Number(price ?? NaN) / size) * Number(quantity);
  return Number(quantity) >= 1 && !Number.isNaN(total) ? total : null;
}

/** Price texts of cart lines, and what else the screens of cart and checkout share. */
@Injectable({ providedIn: 'root' })
export class CartUtil {
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);

  static readonly setUOMtext = priceUnitText;

  /** What a quantity costs at a catalog price; nothing for less than one, or without a price. */
  static getExtPriceStandard(price: unknown, unitCode: string | null | undefined, quantity: unknown): number | null {
    return extend(price, codeSizes[unitCode?.toLowerCase() ?? ''], quantity);
  }

  /** What the line costs at its stored cost, whose unit is a text of its own. */
  getExtPrice({ cartLine }: LsiCartLine): number | null {
    const size = nameSizes[cartLine.Cost_Unit_of_Measure__c?.toLowerCase() ?? ''];
    return extend(cartLine.Cost_Per_Unit__c, size, cartLine.Quantity_Ordered__c);
  }

  /** The line's price for its unit, or with `extended` for its whole quantity, as far as the user may see it. */
  getPriceForDisplay(line: LsiCartLine, extended = false): string {
    const { showPrices, accountClosed } = this.generalData.getPermissions();
    const { cartLine, price } = line;
    if (!showPrices) return '';
    if (!line.showPrices) return cartLine.Is_Custom__c ? 'TBD' : '';
    // A quoted price holds, whatever the catalog or the account say now.
    if (!cartLine.Sales_Quote__c) {
      if (accountClosed) return '';
      if (!Number(price)) return 'Call for Price';
    }
    if (extended) return formatAmount(this.getExtPrice(line));
    const [amount, unit] = cartLine.Sales_Quote__c
      ? [cartLine.Cost_Per_Unit__c, cartLine.Cost_Unit_of_Measure__c ?? '']
      : [price, CartUtil.setUOMtext(line.priceUnitOfMeasure?.toUpperCase())];
    const shown = formatAmount(Number(amount ?? NaN));
    return shown && `${shown} ${unit}`.trim();
  }

  async showCoFeeAlert(): Promise<void> {
    await this.messages.alert({
      header: 'CO Retail Delivery Fee',
      message:
        'Effective July 1, 2022, The State of Colorado has imposed a retail delivery fee on all deliveries by motor vehicle to a location within Colorado and is to be collected on all taxable retail items.',
    });
  }
}
