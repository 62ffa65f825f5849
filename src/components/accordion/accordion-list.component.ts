import { formatDate } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import type { AccordionItem } from '../../models/accordion-item';
import { ColumnLayoutUtil } from '../../models/column-layout-util';
import { DeviceUtil } from '../../services/device-util';
import { Overlays } from '../../services/overlays';
import { AccordionHeaderComponent } from './accordion-header.component';
import { TooltipComponent } from './tooltip.component';

/** A section of labels and values, in one column on a phone and two on a tablet. Without a title it can't be closed. */
@Component({
  selector: 'accordion-list',
  imports: [AccordionHeaderComponent, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './accordion-list.component.html',
  styleUrl: './accordion-list.component.scss',
})
export class AccordionListComponent {
  readonly accordionTitle = input<string>();
  readonly defaultExpanded = input(true);
  readonly accordionItems = input<readonly AccordionItem[]>([]);
  /** A tapped link's `dest`, for the page to run. */
  readonly accordionItemClickedEvent = output<() => unknown>();

  private readonly overlays = inject(Overlays);
  protected readonly columns = inject(DeviceUtil).isTablet() ? 2 : 1;
  protected readonly expanded = linkedSignal(() => this.defaultExpanded());
  protected readonly rows = computed(() => ColumnLayoutUtil.packItemsIntoList(this.columns, ...this.accordionItems()));

  /** A text that is no date is shown as it stands. */
  protected date(value: AccordionItem['value']): string {
    if (!value) return '';
    try {
      return formatDate(value, 'M/dd/yyyy', 'en-US');
    } catch {
      return String(value);
    }
  }

  protected linkClicked({ dest }: AccordionItem): void {
    if (dest) this.accordionItemClickedEvent.emit(dest);
  }

  protected async tooltipClicked(event: Event, accordionItem: AccordionItem): Promise<void> {
    const popover = await this.overlays.popover({
      component: TooltipComponent,
      componentProps: { accordionItem, event },
      cssClass: 'tooltip-popover',
      animated: false,
    });
    await popover.present();
  }
}
