import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { StringUtil } from '../../models/string-util';
import { injectPageStack } from '../../services/navigation/page-stack';
import { FormRowComponent } from '../form-row/form-row.component';
import type { SkuLookUp } from './sku-look-up';

/** Takes the code of a product or tool, typed or scanned, and has it looked up. */
@Component({
  selector: 'sku-field',
  imports: [FormRowComponent, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-row label="SKU" [error]="problem()">
      <input
        #sku
        autocomplete="off"
        autocorrect="off"
        autocapitalize="off"
        spellcheck="false"
        enterkeyhint="done"
        [value]="lookUp().sku()"
        (input)="lookUp().enter(sku.value)"
        (keydown.enter)="sku.blur()"
      />
      <button beside type="button" aria-label="Scan SKU" (click)="scan()">
        <ion-icon name="zuv-barcode" aria-hidden="true" />
      </button>
    </form-row>
  `,
  host: { style: 'display: block' },
})
export class SkuFieldComponent {
  readonly lookUp = input.required<Pick<SkuLookUp<object>, 'sku' | 'enter'>>();
  readonly problem = input<string | false>();

  private readonly stack = injectPageStack();

  protected async scan(): Promise<void> {
    const sku = await this.stack.openModal('ScannerBackdropPage');
    if (StringUtil.isNotBlank(sku)) this.lookUp().enter(sku);
  }
}
