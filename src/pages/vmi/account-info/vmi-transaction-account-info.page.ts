/*
 * Builds a form from the account's fields, fills it with what the order or the session already
 * holds, and writes the answers to the order before the next page opens. ngOnInit starts load(),
 * and until that has set the form, the template shows an empty page without a button. Continue
 * submits through the CheckedFormDirective, whose validSubmit leads to goOn(). The order is one
 * object changed in place and passed on, so the next page finds the answers in it.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal, viewChild } from '@angular/core';
import type { OnInit } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter } from '@ionic/angular';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { CustomFormItemComponent } from '../../../components/custom-form-item/custom-form-item.component';
import type { FormControlConfig } from '../../../components/custom-form-item/form-control-config';
import { FormUtil } from '../../../components/custom-form-item/form-util';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { orNothing } from '../../../services/request-time';
import type { VmiOrderType } from '../../stock-work/work-records';
import type { OrderInProgress } from '../order-in-progress';
import { StockSettings } from '../stock-settings';
import { accountFields, customFields, enteredFields } from './account-fields';

/**
 * The Record type makes a new order type fail to compile until it has a screen name here.
 */
const screenNames: Record<VmiOrderType, string> = {
  replenishment: 'VMI Place Order Account Info',
  scaninout: 'VMI Scan In Out Adjustment Account Form',
  cyclecount: 'VMI Cycle Count Form',
};

const problemAlert = { message: 'Please check to make sure all required fields are filled out correctly.' };

/** Asks what an order is for, before products are added to it. */
@Component({
  selector: 'page-vmi-transaction-account-info',
  imports: [
    BrowsingOfflineComponent,
    CheckedFormDirective,
    CustomFormItemComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    PageButtonComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav closes hideLogo hideCart [headerText]="order().kind.title"><browsing-offline /></header-nav>
    @if (form(); as form) {
      <ion-content>
        <page-header headerText="Account Information" />
        <form [formGroup]="form" [problemAlert]="problemAlert" (validSubmit)="goOn()">
          @for (field of fields(); track field.formControlName) {
            <custom-form-item [form]="form" [formControlConfig]="field" />
          }
        </form>
      </ion-content>
      <ion-footer><page-button label="Continue" (buttonClick)="checked()?.submit()" /></ion-footer>
    } @else {
      <ion-content />
    }
  `,
  styles: `
    form {
      padding-bottom: 24px;
    }
  `,
})
export class VmiTransactionAccountInfoPage implements OnInit {
  readonly order = input.required<OrderInProgress>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly stack = injectPageStack();
  private readonly settings = inject(StockSettings);

  protected readonly problemAlert = problemAlert;
  protected readonly fields = signal<FormControlConfig[]>([]);
  protected readonly form = signal<FormGroup | undefined>(undefined);
  protected readonly checked = viewChild(CheckedFormDirective);

  /** A failed order has its products already. */
  private isBeingMended = false;

  ngOnInit(): void {
    // Read once at the start, so whatever kept() holds later does not change where Continue leads.
    this.isBeingMended = !!this.order().kept();
    void this.load();
  }

  /**
   * Ionic calls this each time the page comes into view, so coming back to it is published as
   * another screen view.
   */
  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', screenNames[this.order().type]);
  }

  protected goOn(): void {
    const order = this.order();
    const entered = FormUtil.getRawFormDataTrimmed(this.form());
    // Controls begin as null when nothing is known, and String(null) would be the word "null"; the
    // fallback makes it an empty text.
    const text = (name: string) => String(entered[name] ?? '');
    // The standard answers are trimmed. The account's own are read from the form under control
    // names such as "0-Truck" and stored under the plain field names.
    order.formData = {
      jobNumber: text('jobNumber'),
      poNumber: text('poNumber'),
      employeeNumber: text('employeeNumber'),
      notes: text('notes'),
      customFields: customFields(order.vmiAccount, this.form()!.value),
    };
    this.form()!.markAsPristine(); // the order has it now
    // What is saved is order.formData, so this has to come after the assignment above.
    if (entered['saveSettings']) this.settings.saveTransactionSettingsForSession(order.type, order.formData);
    // With products already in the order there is no method left to choose for adding them, so it
    // goes straight to the scan page.
    if (this.isBeingMended) void this.stack.open('VmiPlaceOrderScanPage', { order });
    else void this.stack.open('VmiOrderMethodSelectPage', { order });
  }

  /** Without the account's settings the form begins empty. */
  private async load(): Promise<void> {
    const { type, account, vmiAccount, formData } = this.order();
    const settings = await this.messages.whileLoading('Loading settings…', () =>
      orNothing(this.settings.getTransactionSettingsForSession(type, account.id!)),
    );
    // Answers already in the order replace the session's settings as a whole; the two are not
    // merged field by field. The toggle starts on exactly when there are saved settings.
    const values: Record<string, unknown> = {
      ...(formData ?? settings),
      ...enteredFields(vmiAccount, formData?.customFields),
      saveSettings: !!settings,
    };
    const fields = accountFields(vmiAccount);
    this.fields.set(fields);
    // Just names and values go into the controls; the validators stay in the field configurations,
    // which the template hands to custom-form-item.
    const controls = fields.map(({ formControlName: name }) => [name, new FormControl(values[name] ?? null)]);
    // Object.fromEntries keeps one control per name. The position in front of an account's own
    // field, as in "1-notes", keeps it from replacing the standard "notes" or a namesake.
    this.form.set(new FormGroup(Object.fromEntries(controls)));
  }
}
