import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { OnInit } from '@angular/core';
import { injectPageStack } from '../../services/navigation/page-stack';
import { wholeList } from '../long-list/paged-list';
import { SearchPickerComponent } from '../search-picker/search-picker.component';

/** Lets the user search a list of texts and choose one, with which the page closes. */
@Component({
  selector: 'page-list-picker',
  imports: [SearchPickerComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<search-picker
    [things]="things()"
    [list]="list"
    [textsOf]="textsOf"
    (chosen)="stack.close($event.text)"
  />`,
})
export class ListPickerPage implements OnInit {
  declare readonly closesWith: string;
  /** Gives the texts, which may still be on their way. */
  readonly options = input.required<() => Promise<readonly string[]>>();
  /** What the texts are, such as "Names". */
  readonly things = input.required<string>();

  protected readonly stack = injectPageStack<this['closesWith']>();
  /** Objects, so that equal texts stay separate rows. */
  protected readonly list = wholeList(async () => (await this.options()()).map((text) => ({ text })));
  protected readonly textsOf = ({ text }: { text: string }) => [text];

  ngOnInit(): void {
    void this.list.start();
  }
}
