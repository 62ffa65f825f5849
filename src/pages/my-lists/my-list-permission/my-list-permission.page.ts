import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PagedList } from '../../../components/long-list/paged-list';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { MyListsRequests } from '../my-lists-requests';
import type { ListUser, Visibility } from '../my-lists-requests';

/** Who sees a list, and how many users were chosen for it. */
interface ListAudience {
  visibility: Visibility;
  userCount: number;
}

/** Lets the owner of a list choose who may see it. */
@Component({
  selector: 'page-my-list-permission',
  imports: [
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    ListRowDirective,
    LongListComponent,
    PageButtonComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="List Sharing" />
      <form-row label="List Visibility">
        <select #choice (change)="visibility.set(visibilities[choice.selectedIndex])">
          @for (each of visibilities; track each) {
            <option [value]="each" [selected]="each === visibility()">{{ each }}</option>
          }
        </select>
      </form-row>
      @if (visibility() === 'Select Users') {
        <page-header isMidPageHeader headerText="Who Can View This List" />
        <long-list [list]="users" things="Users" loading="Loading list user permissions…">
          <label class="choice" *listRow="let each of users.rows()">
            <span>{{ each.user.Contact?.FirstName }} {{ each.user.Contact?.LastName }}</span>
            <input type="checkbox" [checked]="selected().has(each.user.Id)" (change)="toggle(each.user.Id)" />
          </label>
        </long-list>
      }
    </ion-content>
    <ion-footer>
      <page-button label="Update List" [disabled]="isWaiting()" (buttonClick)="updateList()" />
    </ion-footer>
  `,
})
export class MyListPermissionPage implements OnInit {
  declare readonly closesWith: ListAudience;
  readonly listId = input.required<string>();
  readonly catalogVisibility = input.required<Visibility>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(MyListsRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly visibilities: Visibility[] = ['All Users', 'Only Me', 'Select Users'];
  protected readonly visibility = linkedSignal(() => this.catalogVisibility());
  protected readonly users = new PagedList<ListUser>(
    async () => ({ rows: await this.requests.getMyListAvailableUsers(this.listId()), isLast: true }),
    undefined,
    ({ user }) => user.Id,
  );
  protected readonly selected = linkedSignal<ReadonlySet<string>>(
    () => new Set(this.users.rows().flatMap(({ user, selected }) => (selected ? user.Id : []))),
  );
  /** Saving before the users are loaded would lose those chosen earlier. */
  protected readonly isWaiting = computed(() => this.visibility() === 'Select Users' && !this.users.isComplete());

  constructor() {
    askBeforeLosing(() => {
      const isOther = ({ user, selected }: ListUser) => !!selected !== this.selected().has(user.Id);
      const visibility = this.visibility();
      const isChosen = visibility === 'Select Users' && this.users.rows().some(isOther);
      return visibility !== this.catalogVisibility() || isChosen;
    });
  }

  ngOnInit(): void {
    void this.users.start();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'My List Permission');
  }

  protected toggle(id: string): void {
    this.selected.update((before) =>
      before.has(id) ? new Set([...before].filter((other) => other !== id)) : new Set([...before, id]),
    );
  }

  protected async updateList(): Promise<void> {
    const visibility = this.visibility();
    const users = visibility === 'Select Users' ? this.users.rows() : [];
    const ids = users.map(({ user }) => user.Id).filter((id) => this.selected().has(id));
    try {
      await this.messages.whileLoading('Updating list permissions…', () =>
        this.requests.updateMyListVisibility(this.listId(), visibility, ids),
      );
    } catch (error) {
      await this.messages.alert({ message: failureText(error, 'There was an error updating this list.') });
      return;
    }
    await this.stack.close({ visibility, userCount: ids.length });
  }
}
