import { ChangeDetectionStrategy, Component, booleanAttribute, input, linkedSignal, output } from '@angular/core';
import { ProductListingComponent } from '../rows/product-listing.component';
import { AccordionHeaderComponent } from './accordion-header.component';

/** What the group reads of a product line. */
export interface ListedProduct {
  description?: string | null;
  designation?: string | null;
  manufacturerCode?: string | null;
  catalogNumber?: string | null;
  allDocuments?: readonly unknown[] | null;
}

/** A section that lists product lines. */
@Component({
  selector: 'accordion-group',
  imports: [AccordionHeaderComponent, ProductListingComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <accordion-header
      [accordionTitle]="accordionTitle()"
      [defaultExpanded]="defaultExpanded()"
      (expandStateChange)="expanded.set($event)"
    />
    @if (forProductListing() && expanded()) {
      @for (item of accordionItems(); track $index) {
        <product-listing
          [primaryText]="item.description"
          [secondaryText]="code(item)"
          [tertiaryText]="item.designation"
          [rightIconName]="item.allDocuments?.length ? 'zuv-attachments' : null"
          rightIconLabel="Has documents"
          iconInCircle
          [clickEventData]="item"
          (itemClick)="itemClick.emit(item)"
        />
      }
    }
  `,
})
export class AccordionGroupComponent<Item extends ListedProduct> {
  readonly accordionTitle = input<string>();
  readonly defaultExpanded = input(true);
  readonly forProductListing = input(false, { transform: booleanAttribute });
  readonly accordionItems = input<readonly Item[]>([]);
  readonly itemClick = output<Item>();

  protected readonly expanded = linkedSignal(() => this.defaultExpanded());

  protected code({ manufacturerCode, catalogNumber }: Item): string {
    return [manufacturerCode, catalogNumber].filter(Boolean).join('  ');
  }
}
