/*
 * Loads the company's users into a filtered list, and reloads them after a user was changed on the
 * edit page or when a save turns out late to have succeeded. Filtering and editing happen on other
 * pages opened through the page stack, whose answers decide what happens to the list. The requests
 * go through `UserRequests`.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonFooter, IonIcon } from '@ionic/angular';
import { FilteredList } from '../../../components/long-list/filtered-list';
import { ListPageComponent } from '../../../components/long-list/list-page.component';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { injectEvents } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { roleOf } from '../../account/profile';
import { UserRequests } from '../user-requests';
import type { UserListEntry, UserListFilter } from '../user-requests';

/**
 * The empty status sets no limit, so active and inactive users are both included.
 */
const everyone: UserListFilter = { status: '', sortBy: 'Username', sortDir: 'ASC' };

/** The users of the administrator's company, at first the active ones. */
@Component({
  selector: 'page-user-management',
  imports: [IonFooter, IonIcon, ListPageComponent, ListRowDirective, LongListComponent, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './user-management.page.html',
})
export class UserManagementPage {
  private readonly events = injectEvents();
  private readonly messages = inject(Messages);
  private readonly requests = inject(UserRequests);
  private readonly stack = injectPageStack();

  /**
   * The request returns all matching users at once, hence `isLast: true` and the ignored first
   * parameter. `everyone` stands for no filter, while the first load narrows it to active users.
   * The last function gives the id by which a row is known.
   */
  protected readonly users = new FilteredList(
    async (_, filter: UserListFilter) => ({ rows: await this.requests.getUserManagementList(filter), isLast: true }),
    { none: everyone, clearsSorting: true, first: () => ({ ...everyone, status: 'Active' as const }) },
    ({ user }: UserListEntry) => user.Id,
  );
  protected readonly roleOf = roleOf;

  constructor() {
    void this.users.begin();
    // Published by `UserRequests` when a save is confirmed late; without this the list would go on
    // showing the old data.
    this.events.on('users:changed:late', () => void this.users.reload());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'User Management');
  }

  protected async openFilterModal(): Promise<void> {
    const currentFilter = this.users.filter();
    // The modal's answer is handed on as it is, so dealing with a modal closed without one is left
    // to `apply`.
    await this.users.apply(await this.stack.openModal('UserManagementFilterPage', { currentFilter }));
  }

  /** Opens a user, or an empty form for a new one. */
  protected async openUser(userId?: string): Promise<void> {
    // Without `userId` the page is for a new user. Its answer is the word that completes the
    // message below: "created" would give "User has been created." With no answer there is neither
    // a message nor a reload.
    const change = await this.stack.open('AddEditUserPage', { userId });
    if (!change) return;
    void this.messages.toast({ message: `User has been ${change}.`, duration: 5000, buttons: ['OK'] });
    await this.users.reload();
  }
}
