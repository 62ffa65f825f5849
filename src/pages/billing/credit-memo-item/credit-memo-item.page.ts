/*
 * Shows one returned line of a credit memo: a head with price and unit, then a list of labelled
 * facts. Whoever opens the page passes in the line, the memo's number and whether the cash
 * discount may show, and nothing is fetched here. informationItems turns these inputs and the
 * permissions into accordion entries. A click on an entry emits a function, which the template
 * calls at once; for the catalog number it opens the product's page on the page stack.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccordionItem } from '../../../models/accordion-item';
import { formatAmount } from '../../../models/amount';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { ItemHeadComponent } from '../../orders/item-head.component';
import type { CreditMemoLineItem } from '../credit-memo';

/** One returned item of a credit memo. */
@Component({
  selector: 'page-credit-memo-item',
  imports: [AccordionListComponent, HeaderNavComponent, IonContent, ItemHeadComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let item = memoItem();
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="Order Item" secondaryText="(Credit Memo {{ srNumber() }})" />
      <item-head
        [item]="{ ...item, manufacturerCode: item.localManufacturerCode }"
        [extPrice]="item.extPrice"
        [price]="item.price"
        [unit]="item.priceUnitMeasure"
      />
      <page-header isMidPageHeader headerText="Order Details" />
      <accordion-list
        accordionTitle="ITEM INFORMATION"
        [accordionItems]="informationItems()"
        (accordionItemClickedEvent)="$event()"
      />
    </ion-content>
  `,
})
export class CreditMemoItemPage {
  readonly memoItem = input.required<CreditMemoLineItem>();
  /**
   * Decides alone whether the C/D entry is shown; the showPrices permission has no say in it.
   */
  readonly displayCd = input.required<boolean>();
  /**
   * Used only in the page's heading, where Angular prints a missing value as nothing.
   */
  readonly srNumber = input<string>();

  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly stack = injectPageStack();

  private readonly permissions = this.generalData.getPermissions();
  /**
   * Recomputed when memoItem or displayCd changes. The array has the same eleven entries in the
   * same order for every item; what should not appear gets a falsy condition instead of being left
   * out. Where productId is not set, the spread of false adds nothing, so the catalog number has
   * neither type nor dest and stays plain text. A custom item also loses its catalog number, and
   * its description is not treated as markup.
   */
  protected readonly informationItems = computed<AccordionItem[]>(() => {
    const item = this.memoItem();
    const { showPrices } = this.permissions;
    const isCpnEnabled = this.generalData.getIsCpnEnabled();
    return [
      { key: 'Mfr', value: item.localManufacturerCode },
      {
        key: 'Catalog #',
        value: item.catalogNumber,
        condition: isSet(item.catalogNumber) && !item.isCustom,
        // Only items in the catalog have a page to open.
        ...(isSet(item.productId) && { type: 'link', dest: () => this.openProductDetails(item.productId!) }),
      },
      { key: 'Description', value: item.description, type: item.isCustom ? undefined : 'markup' },
      { key: 'Auth to Return', value: item.quantityOrdered },
      { key: 'Qty Received', value: item.quantityShipped },
      { key: 'Invoice #', value: item.originalSRNumber, condition: item.originalSRNumber },
      { key: 'Price', value: `${formatAmount(item.price)} ${item.priceUnitMeasure ?? ''}`, condition: showPrices },
      { key: 'Ext. Price', value: formatAmount(item.extPrice), condition: showPrices },
      // Already in percent, unlike an order's discount.
      { key: 'C/D', value: `${item.cashDiscountPercent ?? ''}%`, condition: this.displayCd() },
      { key: 'Customer Part #', value: item.customerPartNumber, condition: isCpnEnabled && item.customerPartNumber },
      {
        key: 'Customer Part Description',
        value: item.customerPartDescription,
        condition: isCpnEnabled && item.customerPartDescription,
      },
    ];
  });

  ionViewDidEnter(): void {
    // Ionic runs this hook after each entry to the page, so coming back from the product's page is
    // reported as another view.
    this.events.publish('analytics:screenview', 'Credit Memo Item Detail');
  }

  private openProductDetails(productId: string): void {
    void this.stack.open('ProductDetailPage', { productId });
  }
}

/** The organisation sends "0" for a missing value. */
function isSet(text: string | undefined): boolean {
  // Undefined and "" fail the first test and "0" the second, while "10" or "00" count as set. Both
  // the catalog number's condition and its link depend on this.
  return !!text && text !== '0';
}
