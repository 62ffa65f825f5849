import { ChangeDetectionStrategy, Component, computed, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { StringUtil } from '../../models/string-util';
import { injectPageStack } from '../../services/page-stack';
import { ListRowDirective } from '../long-list/list-row.directive';
import { LongListComponent } from '../long-list/long-list.component';
import { PickerSearchComponent } from '../picker-search/picker-search.component';

/** Lets the user search a list of texts and choose one, with which the page closes. */
@Component({
  selector: 'page-list-picker',
  imports: [IonContent, ListRowDirective, LongListComponent, PickerSearchComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <picker-search [things]="things()" [(search)]="search" />
    <ion-content>
      <long-list [search]="search()">
        <button type="button" class="row" *listRow="let option of found()" (click)="stack.close(option.text)">
          {{ option.text }}
        </button>
      </long-list>
      @if (options().length && !found().length) {
        <p class="notice" role="status">Nothing matches “{{ search() }}”.</p>
      }
    </ion-content>
  `,
})
export class ListPickerPage {
  declare readonly closesWith: string;
  readonly options = input.required<readonly string[]>();
  /** What the texts are, for screen readers. */
  readonly things = input.required<string>();

  protected readonly stack = injectPageStack<this['closesWith']>();
  protected readonly search = signal('');
  /** Objects, so that equal texts stay separate rows. */
  private readonly rows = computed(() => this.options().map((text) => ({ text })));
  protected readonly found = computed(() => {
    const search = this.search();
    if (StringUtil.isBlank(search)) return this.rows();
    return this.rows().filter(({ text }) => StringUtil.lowercaseContains(text, search));
  });
}
