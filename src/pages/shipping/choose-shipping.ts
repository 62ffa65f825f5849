import { infoDialogLook } from '../../components/info-dialog/info-dialog.component';
import type { ShippingMatrixEntryWrapper } from '../../models/shipping-matrix-entry-wrapper';
import type { PageStack } from '../../services/navigation/page-stack';

interface Choice {
  shippingOptions: readonly ShippingMatrixEntryWrapper[];
  currentOption: ShippingMatrixEntryWrapper | undefined;
  showPrices: boolean;
}

/** Lets the user choose how the order is shipped. Nothing comes back when the choice stays as it was. */
export async function chooseShipping(
  stack: PageStack,
  choice: Choice,
): Promise<ShippingMatrixEntryWrapper | undefined> {
  const option = await stack.openModal('ShippingOptionSelectPage', { ...choice }, infoDialogLook);
  return option?.id && option.id !== choice.currentOption?.id ? option : undefined;
}
