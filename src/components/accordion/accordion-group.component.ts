/*
 * Draws a header over a long list of lines and passes a tapped line on to the page. The header
 * reports each toggle, and the list is in the DOM only while the section is open, so closing it
 * discards the rendered rows and opening builds them again.
 */
import { ChangeDetectionStrategy, Component, input, linkedSignal, output } from '@angular/core';
import { ListRowDirective } from '../long-list/list-row.directive';
import { LongListComponent } from '../long-list/long-list.component';
import { ItemOrNoteComponent } from '../rows/item-or-note.component';
import type { ListedLine } from '../rows/item-or-note.component';
import { AccordionHeaderComponent } from './accordion-header.component';

/** A section that lists product lines and the notes between them, however many there are. */
@Component({
  selector: 'accordion-group',
  imports: [AccordionHeaderComponent, ItemOrNoteComponent, ListRowDirective, LongListComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <accordion-header
      [accordionTitle]="accordionTitle()"
      [defaultExpanded]="defaultExpanded()"
      (expandStateChange)="expanded.set($event)"
    />
    @if (expanded()) {
      <long-list>
        <item-or-note *listRow="let item of accordionItems()" [line]="item" (itemClick)="itemClick.emit(item)" />
      </long-list>
    }
  `,
  host: { style: 'display: block' },
})
export class AccordionGroupComponent<Item extends ListedLine> {
  readonly accordionTitle = input<string>();
  readonly defaultExpanded = input(true);
  readonly accordionItems = input<readonly Item[]>([]);
  readonly itemClick = output<Item>();

  /**
   * The header keeps its own copy of this state and emits only on a tap. Both copies derive from
   * the same input, so a change of `defaultExpanded` moves them together without an event.
   */
  protected readonly expanded = linkedSignal(() => this.defaultExpanded());
}
