import { ChangeDetectionStrategy, Component, computed, effect, inject, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { afterTyping } from '../../../components/search-field/after-typing';
import { SearchFieldComponent } from '../../../components/search-field/search-field.component';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { Messages } from '../../../services/messages';
import { injectListTree } from '../list-tree';
import { MAX_ITEMS, filterTree, hasRoomFor } from '../my-list-node';
import type { MyListNode } from '../my-list-node';

/** How long the user must have stopped typing before the tree is filtered. */
const TYPING_PAUSE = 500;

let made = 0;

/** All of the user's lists, of which one can be chosen. */
@Component({
  selector: 'my-list-tree',
  imports: [IonIcon, ListRowDirective, LongListComponent, SearchFieldComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="filter">
      <search-field
        placeholder="Filter by list name"
        [value]="typed()"
        (valueChange)="typed.set($event)"
        (focused)="filterFocusEvent.emit()"
      />
      @if (typed()) {
        <button type="button" class="link" (click)="typed.set('')">Cancel</button>
      }
    </div>
    <long-list [list]="lists" things="Lists">
      <ng-container *listRow="let row of rows()">
        @if (hasRoom(row.list)) {
          <label class="choice" [style.--depth]="row.depth">
            <span>{{ row.list.Catalog_Name__c }}</span>
            <input
              type="radio"
              [name]="group"
              [checked]="row.list.Id === selectedParentId()"
              (change)="chosen.emit(row.list)"
            />
          </label>
        } @else {
          <button type="button" class="row" [style.--depth]="row.depth" (click)="tellFull()">
            <span class="text">{{ row.list.Catalog_Name__c }}</span>
            <ion-icon name="zuv-lock" aria-label="Full" />
          </button>
        }
      </ng-container>
    </long-list>
  `,
  styles: `
    :host {
      display: block;
    }
    .filter {
      display: flex;
      align-items: center;
      padding: 8px 16px;
      border-bottom: 1px solid var(--zuv-line);
      background: var(--zuv-band);
    }
    .link {
      margin-right: -16px;
    }
    .choice,
    .row {
      gap: 12px;
      padding-left: calc(16px + min(var(--depth), 6) * 20px);
      overflow-wrap: anywhere;
    }
    /* Lines the radio buttons up with the locks on every platform. */
    .choice > input {
      order: 1;
    }
    .row ion-icon {
      flex: none;
      color: var(--zuv-muted);
      font-size: 22px;
    }
  `,
})
export class MyListTreeComponent {
  readonly selectedParentId = input<string>();
  /** How many items are about to be added to the chosen list. */
  readonly itemCount = input(0);
  readonly chosen = output<MyListNode>();
  readonly filterFocusEvent = output<void>();

  private readonly messages = inject(Messages);

  protected readonly lists = injectListTree();
  protected readonly typed = signal('');
  private readonly term = afterTyping(this.typed, TYPING_PAUSE);
  protected readonly rows = computed(() => rowsOf(filterTree(this.lists.rows(), this.term())));
  /** Each tree needs its own group of radio buttons, since the page below may show a tree, too. */
  protected readonly group = `myListParentSelection${++made}`;

  constructor() {
    void this.lists.start();
    // Whoever closes the keyboard has finished typing.
    const keyboard = inject(SoftKeyboard);
    let wasOpen = false;
    effect(() => {
      if (wasOpen && !keyboard.isOpen()) (document.activeElement as HTMLElement | null)?.blur();
      wasOpen = keyboard.isOpen();
    });
  }

  protected hasRoom(list: MyListNode): boolean {
    return hasRoomFor(list, this.itemCount());
  }

  protected tellFull(): void {
    void this.messages.alert({
      header: "Can't Add Item(s)",
      subHeader: `Adding item(s) would exceed the limit of ${MAX_ITEMS} items per list`,
    });
  }
}

interface TreeRow {
  list: MyListNode;
  depth: number;
}

function rowsOf(lists: readonly MyListNode[], depth = 0): TreeRow[] {
  return lists.flatMap((list) => [{ list, depth }, ...rowsOf(list.children, depth + 1)]);
}
