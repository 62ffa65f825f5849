import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormRowComponent } from '../form-row/form-row.component';
import { ScanButtonComponent } from '../scan-button/scan-button.component';
import type { SkuLookUp } from './sku-look-up';

/** Takes the code of a product or tool, typed or scanned, and has it looked up. */
@Component({
  selector: 'sku-field',
  imports: [FormRowComponent, ScanButtonComponent],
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
      <button beside scans="SKU" (scanned)="lookUp().enter($event)"></button>
    </form-row>
  `,
  host: { style: 'display: block' },
})
export class SkuFieldComponent {
  readonly lookUp = input.required<Pick<SkuLookUp<object>, 'sku' | 'enter'>>();
  readonly problem = input<string | false>();
}
