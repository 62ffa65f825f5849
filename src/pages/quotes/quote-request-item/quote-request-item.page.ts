/*
 * Shows one line of a quote request as a heading and a list of facts. Nothing is loaded, since the
 * line and the reference of its request are passed in by the opener. The rows are computed from
 * the line, and one of them may carry a function as its target; the template calls whatever the
 * accordion emits on a click, so a row that can be clicked has to bring a function.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccordionItem } from '../../../models/accordion-item';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { ItemDescriptionComponent } from '../item-description.component';
import type { QuoteRequestLineItem } from '../quote-request';

/** One item of a quote request. */
@Component({
  selector: 'page-quote-request-item',
  imports: [AccordionListComponent, HeaderNavComponent, IonContent, ItemDescriptionComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="Quote Item" secondaryText="(Quote {{ refId() }})" />
      <item-description [name]="lineItem().catalogNumber" [item]="lineItem()" [showsPartNumber]="isCpnEnabled" />
      <accordion-list
        accordionTitle="ITEM INFORMATION"
        [accordionItems]="informationItems()"
        (accordionItemClickedEvent)="$event()"
      />
    </ion-content>
  `,
})
export class QuoteRequestItemPage {
  readonly lineItem = input.required<QuoteRequestLineItem>();
  readonly refId = input.required<string>();

  private readonly events = injectEvents();
  private readonly stack = injectPageStack();
  /**
   * Read once when the page is created; it governs the part number in the description as well as
   * the two customer part rows below.
   */
  protected readonly isCpnEnabled = !!inject(GeneralDataService).getIsCpnEnabled();

  protected readonly informationItems = computed<AccordionItem[]>(() => {
    const line = this.lineItem();
    const { productId } = line;
    // A custom item gets no link even if it has a product id: "123" links to the product on a
    // normal line, but stays plain text on a custom one. An id of "0" counts as none.
    const isInCatalog = productId && productId !== '0' && !line.isCustom;
    // The long description wins, and an empty one falls back to the short one. Only the
    // description of an item that is not custom is given the type "markup"; a custom one has no
    // type and is handed over as ordinary text.
    return [
      {
        key: 'Item',
        value: `${line.manufacturerCode ?? ''} ${line.catalogNumber ?? ''}`,
        ...(isInCatalog && { type: 'link', dest: () => this.stack.open('ProductDetailPage', { productId }) }),
      },
      {
        key: 'Description',
        value: line.longDescription || line.description,
        type: line.isCustom ? undefined : 'markup',
      },
      { key: 'Quantity', value: line.quantityOrdered },
      { key: 'Customer Part #', value: line.customerPartNumber, condition: this.isCpnEnabled },
      { key: 'Customer Part Description', value: line.customerPartDescription, condition: this.isCpnEnabled },
      { key: 'Notes', value: line.notes },
    ];
  });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Quote Request Item Detail');
  }
}
