/*
 * Fills a form from the contact it is given, lets the user edit it, and on closing hands the new
 * settings and the approver's name back through the page stack; nothing is sent to the backend
 * from here. The approvers are requested separately, so the form can be used before they arrive
 * and even if they do not. A subscription to the form's changes switches the approver control on
 * and off, and with it the check that an approver is chosen. The amount is held as text, which
 * takeAmount() filters before it reaches the form.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormBuilder, FormControl, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { withText } from '../../../components/checked-form/checks';
import { CustomFormItemComponent } from '../../../components/custom-form-item/custom-form-item.component';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { logFault } from '../../../services/backend-error';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { OrderRequests } from '../../orders/order-requests';
import { approvalAmount } from '../portal-user';
import type { UserContact } from '../portal-user';
import { yesNo } from '../yes-no';

/**
 * Used for both the approver control's own error and the form's alert, so that the two say the
 * same.
 */
const NO_APPROVER = 'Please select an Approver.';

/** Whether a limited user may place web orders, and who approves them; closes with these settings. */
@Component({
  selector: 'page-user-web-order-settings',
  imports: [
    CheckedFormDirective,
    CustomFormItemComponent,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    LoadFailedComponent,
    PageButtonComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './user-web-order-settings.page.html',
  styles:
    '.dollars { display: flex; align-items: center; gap: 4px; input { border: 0; min-height: 46px; padding: 0; box-shadow: none; } }',
})
export class UserWebOrderSettingsPage implements OnInit {
  /**
   * A type only: `declare` creates no property at run time. It is handed to injectPageStack below
   * as the shape of the result.
   */
  declare readonly closesWith: { settings: UserContact; approverName: string };
  readonly userName = input.required<string>();
  readonly contact = input.required<UserContact>();
  /** The user's present approver. */
  readonly approverName = input.required<string>();

  private readonly requests = inject(OrderRequests);
  protected readonly stack = injectPageStack<this['closesWith']>();

  protected readonly problemAlert = { message: NO_APPROVER };
  /**
   * The first argument must be the name of a control in webOrderForm. It is a plain string to
   * yesNo(), so the type checker does not notice when only one of the two is renamed.
   */
  protected readonly switches = {
    canPlaceWebOrders: yesNo('canPlaceWebOrders', 'Can this user place web orders?'),
    requireApproval: yesNo('requireApproval', 'Require approval for web orders?'),
    approvalRequiredAll: yesNo('approvalRequiredAll', 'Approval required for all orders?'),
  };
  /**
   * The approver is built by hand because it has to be nullable: null means that none is chosen,
   * and that is what Validators.required refuses.
   */
  protected readonly webOrderForm = inject(FormBuilder).nonNullable.group({
    canPlaceWebOrders: false,
    requireApproval: false,
    approver: new FormControl<string | null>(null, withText(Validators.required, NO_APPROVER)),
    approvalRequiredAll: false,
    amount: '',
  });
  /**
   * The value a group emits leaves out disabled controls, so `approver` can be missing here.
   */
  protected readonly entered = toSignal(this.webOrderForm.valueChanges, { initialValue: this.webOrderForm.value });

  private readonly loaded = signal<{ Id: string; Name: string }[]>([]);
  protected readonly failure = signal<unknown>(undefined);
  /** Always includes the present approver, even if the others are not loaded. */
  protected readonly availableApprovers = computed(() => {
    // With approver p and [q] loaded the result is [p, q]; once p is among those loaded, the list
    // is used as it is, so p is not offered twice.
    const { Approver__c: Id } = this.contact();
    const loaded = this.loaded();
    return Id && !loaded.some((each) => each.Id === Id) ? [{ Id, Name: this.approverName() }, ...loaded] : loaded;
  });

  /**
   * takeUntilDestroyed() without an argument needs the injection context of a constructor.
   * Subscribing here also comes before setValue() in ngOnInit, so the contact's own values already
   * decide whether the approver is enabled.
   */
  constructor() {
    // An approver is required only if orders need approval.
    this.webOrderForm.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => {
      const { canPlaceWebOrders, requireApproval, approver } = this.webOrderForm.controls;
      const isNeeded = canPlaceWebOrders.value && requireApproval.value;
      // A disabled control is not validated, so a missing approver then does not hold up the form.
      // Without `emitEvent: false` this would set off valueChanges again from inside its own
      // handler.
      if (isNeeded !== approver.enabled) approver[isNeeded ? 'enable' : 'disable']({ emitEvent: false });
    });
  }

  /**
   * Required inputs cannot be read in the constructor yet, so the form gets its values here.
   */
  ngOnInit(): void {
    const contact = this.contact();
    this.webOrderForm.setValue({
      canPlaceWebOrders: !!contact.Place_Orders__c,
      requireApproval: !!contact.Require_Approval_For_Web_Orders__c,
      approver: contact.Approver__c ?? null,
      approvalRequiredAll: !!contact.Approval_Required_All__c,
      amount: String(approvalAmount(contact)),
    });
    void this.loadApprovers();
  }

  /**
   * A failed request ends up in `failure` instead of a rejection, so the promise need not be
   * awaited. Clearing `failure` first lets a second attempt start afresh.
   */
  protected async loadApprovers(): Promise<void> {
    this.failure.set(undefined);
    try {
      this.loaded.set(await this.requests.getAvailableApproversForWebOrder());
    } catch (error) {
      logFault(error);
      this.failure.set(error);
    }
  }

  /** Takes a positive amount only; anything else typed or pasted leaves the field as it was. */
  protected takeAmount(field: HTMLInputElement): void {
    const { amount } = this.webOrderForm.controls;
    // "$1,500.5" becomes "1500.5" and is taken, while "12.345" and "-5" do not match. An empty
    // text matches, so the field can be cleared.
    const text = field.value.replace(/[$,\s]/g, '');
    if (/^\d*(\.\d{0,2})?$/.test(text)) {
      // Setting a value from code does not make a control dirty, so that is done by hand.
      amount.markAsDirty();
      amount.setValue(text);
    }
    // Written back in either case: after a match the field shows the cleaned text, otherwise the
    // last one that was taken.
    field.value = amount.value;
  }

  protected updateWebOrderSettings(): void {
    // Unlike `value`, the raw value includes a disabled approver, so the choice is handed back
    // even while approval is switched off.
    const entered = this.webOrderForm.getRawValue();
    const approver = this.availableApprovers().find(({ Id }) => Id === entered.approver);
    void this.stack.close({
      settings: {
        Place_Orders__c: entered.canPlaceWebOrders,
        Require_Approval_For_Web_Orders__c: entered.requireApproval,
        Approver__c: entered.approver,
        Approval_Required_All__c: entered.approvalRequiredAll,
        Approval_Amount__c: String(approvalAmount({ Approval_Amount__c: entered.amount })),
      },
      approverName: approver?.Name ?? '',
    });
  }
}
