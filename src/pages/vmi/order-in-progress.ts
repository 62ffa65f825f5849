import { signal } from '@angular/core';
import type { WritableSignal } from '@angular/core';
import type { AccountSummary } from '../../models/account-summary';
import type { VmiAccount } from '../../models/vmi-account';
import type {
  KeptOrder,
  VmiAccountFormData,
  VmiOrderContent,
  VmiOrderLine,
  VmiOrderType,
  VmiTransactionType,
} from '../stock-work/work-records';

interface OrderKind {
  /** What it is called where one is begun, and on its pages. */
  label: string;
  title: string;
  icon: string;
  /** What the account has to allow. */
  permission: 'CPAllowReplenishment' | 'CPAllowAdjustment' | 'CPAllowCycleCount';
}

export const orderKinds: Record<VmiOrderType, OrderKind> = {
  replenishment: {
    label: 'Place VMI Order (Replenishment)',
    title: 'Place VMI Order',
    icon: 'zuv-place-order',
    permission: 'CPAllowReplenishment',
  },
  scaninout: {
    label: 'Scan In/Out (Adjustments)',
    title: 'Scan In/Out (Adjustment)',
    icon: 'zuv-stock-moves',
    permission: 'CPAllowAdjustment',
  },
  cyclecount: {
    label: 'Cycle Count',
    title: 'Cycle Count',
    icon: 'zuv-count',
    permission: 'CPAllowCycleCount',
  },
};

/** What the user is told while it is on its way. */
export const submittingTexts: Record<VmiTransactionType, string> = {
  replenishment: 'Submitting order…',
  scaninout: 'Submitting adjustment…',
  cyclecount: 'Submitting cycle count…',
  'tool-checkin': 'Submitting transaction…',
  'tool-checkout': 'Submitting transaction…',
  'maintenance-checkin': 'Submitting transaction…',
  'maintenance-checkout': 'Submitting transaction…',
};

/** What the account allows its customer. */
export function orderTypesFor(account: VmiAccount | undefined): VmiOrderType[] {
  const types = Object.keys(orderKinds) as VmiOrderType[];
  return types.filter((type) => account?.[orderKinds[type].permission]);
}

/** An order, adjustment or count on its way through the pages: they all work on this one object. */
export class OrderInProgress {
  formData?: VmiAccountFormData;
  /** The draft or failed order that it goes on with. */
  readonly kept: WritableSignal<KeptOrder | undefined>;
  /** How it was sent without an answer, when the device had no room to keep it. */
  unanswered?: Pick<VmiOrderContent, 'mayHaveArrived' | 'isQuoteRequest'>;
  /** Nothing leads back into an order that was submitted, and nothing of it is left to save. */
  isSubmitted = false;
  readonly kind: OrderKind;

  constructor(
    readonly type: VmiOrderType,
    readonly account: AccountSummary,
    readonly vmiAccount: VmiAccount | undefined,
    kept?: KeptOrder,
  ) {
    this.kind = orderKinds[type];
    this.kept = signal(kept);
    this.formData = kept?.formData;
  }

  content(products: readonly VmiOrderLine[]): VmiOrderContent {
    return {
      type: this.type,
      accountNumber: this.account.pcAccountNumber!,
      formData: this.formData!,
      products: [...products],
      ...this.unanswered,
    };
  }
}
