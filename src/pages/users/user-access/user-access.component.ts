/*
 * Shows the switch between access to everything and access to chosen entries, with the list of
 * entries below it while the switch is off. It works for any entry type, as the parent supplies
 * the labels. Changes flow back to the parent through the two models, whereas adding and updating
 * are only announced as events that the parent must handle. The starting state is remembered so
 * that the user can be asked before changes are lost.
 */
import { ChangeDetectionStrategy, Component, computed, input, model, output } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';

/** What a page of access to accounts or lists closes with. */
export interface Access<Entry> {
  /**
   * While this is true the entries are hidden on the page but not cleared, so switching back
   * brings them up again.
   */
  hasAll: boolean;
  /** Has an effect only without `hasAll`, but is kept in any case. */
  selected: Entry[];
}

/** A page on which a limited user is given all accounts or lists, or some of them. */
@Component({
  selector: 'user-access',
  imports: [
    ActionListItemComponent,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    PageButtonComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="Access to {{ things() }}" [secondaryText]="userName()" />
      <div class="column">
        <form-row [label]="question()">
          <span aria-hidden="true">{{ hasAll() ? 'Yes' : 'No' }}</span>
          <input #all type="checkbox" role="switch" [checked]="hasAll()" (change)="hasAll.set(all.checked)" />
        </form-row>
        @if (!hasAll()) {
          <action-list-item iconName="zuv-add" title="Add {{ things() }} for this User" (itemClicked)="add.emit()" />
          <page-header isMidPageHeader headerText="Selected {{ things() }}" />
          @for (entry of selected(); track entry) {
            <div class="row">
              <span class="text">{{ labelOf()(entry) }}</span>
              <button type="button" [attr.aria-label]="'Remove ' + labelOf()(entry)" (click)="remove(entry)">
                <ion-icon name="zuv-remove" aria-hidden="true" />
              </button>
            </div>
          } @empty {
            <p class="notice">None Selected</p>
          }
        }
      </div>
    </ion-content>
    <ion-footer><page-button label="Update" (buttonClick)="update.emit()" /></ion-footer>
  `,
  styles: `
    :host {
      display: contents;
    }
    .column {
      padding-top: 8px;
    }
    action-list-item {
      margin-top: 12px;
      border-top: 1px solid var(--zuv-line);
    }
    .row > button {
      display: grid;
      flex: none;
      place-items: center;
      width: 44px;
      height: 44px;
      margin-right: -10px;
      border: 0;
      background: none;
      color: var(--zuv-error);
      font-size: 22px;
    }
  `,
})
export class UserAccessComponent<Entry> implements OnInit {
  readonly things = input.required<string>();
  readonly userName = input.required<string>();
  readonly question = input.required<string>();
  /**
   * Used both for the row's text and for the spoken name of its remove button, so it should tell
   * entries apart.
   */
  readonly labelOf = input.required<(entry: Entry) => string>();
  readonly hasAll = model.required<boolean>();
  readonly selected = model.required<Entry[]>();
  readonly add = output<void>();
  readonly update = output<void>();

  /**
   * The choice as it was when the page opened, in the same form as `chosen`, so that the two can
   * be compared as strings.
   */
  private given = '';
  /**
   * Compares by content and order. With no entries, switching on turns `[false,[]]` into
   * `[true,[]]`, a change; switching off again gives the first text back, and nothing counts as
   * changed. Removing the first of two entries and adding it again puts it last, which does count.
   */
  private readonly chosen = computed(() => JSON.stringify([this.hasAll(), this.selected()]));

  constructor() {
    // Passes a function, not a value: in the constructor the required models can't be read yet,
    // and the answer must reflect the moment of leaving.
    askBeforeLosing(() => this.chosen() !== this.given);
  }

  ngOnInit(): void {
    // The models have their first values by now, and the user can't have changed anything yet.
    // Taken later, this could include edits, which would then be lost without a question.
    this.given = this.chosen();
  }

  /**
   * Removes by identity, which works because the template passes the very object from `selected`.
   * The filter yields a new array, so the model notifies the parent.
   */
  protected remove(entry: Entry): void {
    this.selected.update((entries) => entries.filter((each) => each !== entry));
  }
}
