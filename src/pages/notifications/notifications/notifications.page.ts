/*
 * Loads the user's notification preferences, jobs and accounts together, keeps edits in signals,
 * and sends them only on saving. Preferences are one object of contact fields, which every switch
 * or choice merges into; followed jobs and accounts are sets that the two modals replace. Each
 * such edit marks the page as changed, which the question before leaving relies on. Jobs may fail
 * to load without stopping the rest, and can be tried again on their own.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, computed, inject, signal } from '@angular/core';
import { App } from '@capacitor/app';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ActionListItemComponent } from '../../../components/rows/action-list-item.component';
import type { Account, SObject } from '../../../models/general-data';
import { dayFields } from '../../../models/notification-preferences';
import type { Channel } from '../../../models/notification-preferences';
import { logFault } from '../../../services/backend-error';
import { PushService } from '../../../services/device/push.service';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectDetailLoader } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { NotificationRequests } from '../../../services/organisation/notification-requests';
import { FollowRequests } from '../follow-requests';
import type { FollowableJob } from '../follow-requests';
import { subjects, switchCase } from '../notification-cases';
import type { NotificationCase } from '../notification-cases';

/** What the user is told of, and by which way; closes with true once changes are saved. */
@Component({
  selector: 'page-notifications',
  imports: [
    ActionListItemComponent,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    LoadFailedComponent,
    PageButtonComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './notifications.page.html',
  styleUrl: './notifications.page.scss',
})
export class NotificationsPage {
  /**
   * Exists for the type checker only: it gives the page stack the type of the closing value and
   * has no value at run time.
   */
  declare readonly closesWith: true;

  private readonly events = inject(EventBus);
  private readonly follows = inject(FollowRequests);
  private readonly generalData = inject(GeneralDataService);
  private readonly loadOrLeave = injectDetailLoader();
  private readonly messages = inject(Messages);
  private readonly push = inject(PushService);
  private readonly requests = inject(NotificationRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly subjects = subjects;
  protected readonly channels: { name: Channel; label: string }[] = [
    { name: 'email', label: 'Email' },
    { name: 'sms', label: 'SMS' },
    { name: 'push', label: 'Push' },
  ];
  protected readonly frequencies = ['Daily', 'Weekly', 'Custom'];
  protected readonly days = Object.entries(dayFields);

  /** The preferences, under the names of the contact's fields. */
  protected readonly settings = signal<SObject | undefined>(undefined);
  /** One that isn't offered here counts as not chosen; it stays until the user chooses another. */
  protected readonly frequency = computed(() =>
    this.frequencies.find((each) => each === this.settings()?.['Job_Update_Email_Frequency__c']),
  );
  /**
   * Becomes true once the device is found to allow push messages.
   */
  protected readonly pushEnabled = signal(false);

  /** Undefined while they can't be read: then their follows stay as they are. */
  protected readonly jobs = signal<FollowableJob[] | undefined>(undefined);
  /**
   * Holds the error of the last attempt to load jobs; each new attempt clears it first.
   */
  protected readonly jobsFailure = signal<unknown>(undefined);
  /**
   * Holds the same objects as the list of jobs, since a Set compares objects by identity and not
   * by Id.
   */
  private readonly followedJobs = signal<ReadonlySet<FollowableJob>>(new Set());
  private accounts: Account[] = [];
  private readonly followedAccounts = signal<ReadonlySet<Account>>(new Set());

  /**
   * Set by edits only, not by loading, so that a page just opened can be left without a question.
   */
  private isChanged = false;

  constructor() {
    // Passed as a function so that the flag is read when the user leaves, not now.
    askBeforeLosing(() => this.isChanged);
    void this.getUserNotificationSettings();
    void this.checkPermissionState();
    // The user may grant the permission in the system settings while the app is in the background,
    // so it is checked again on return.
    const resumed = App.addListener('resume', () => this.checkPermissionState());
    // Adding the listener is asynchronous; awaiting its handle removes it even if the page is
    // destroyed before the handle has arrived.
    inject(DestroyRef).onDestroy(async () => (await resumed).remove());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Notifications');
  }

  protected set(field: string, value: unknown): void {
    this.change({ [field]: value });
  }

  /**
   * One switch can change several fields: turning off "Quote Approval" for SMS also turns off the
   * field for all quote notifications by SMS.
   */
  protected switchCase(subject: NotificationCase[], each: NotificationCase, channel: Channel, on: boolean): void {
    this.change(switchCase(subject, each, channel, on));
  }

  /**
   * Every edit of a preference comes through here. Fields merge into a new object, because a
   * signal doesn't notify when the same object is set again; fields not named keep their values.
   */
  private change(fields: SObject): void {
    this.settings.update((settings) => ({ ...settings, ...fields }));
    this.isChanged = true;
  }

  /**
   * Needs loaded jobs, as the list is taken to be defined. A modal closed without an answer
   * changes nothing, whereas an empty set is an answer and means that no job is followed.
   */
  protected async selectJobs(): Promise<void> {
    const params = { jobs: this.jobs()!, followed: this.followedJobs() };
    const followed = await this.stack.openModal('JobsForNotificationsPage', params);
    if (!followed) return;
    this.followedJobs.set(followed);
    this.isChanged = true;
  }

  protected async selectAccounts(): Promise<void> {
    const params = { accounts: this.accounts, followed: this.followedAccounts() };
    const followed = await this.stack.openModal('AccountsForNotificationsPage', params);
    if (!followed) return;
    this.followedAccounts.set(followed);
    this.isChanged = true;
  }

  /**
   * Saves in three steps, one after the other. If a later step fails, the earlier ones are already
   * stored; the page then stays open with all edits, and saving again sends every step anew.
   */
  protected async saveChanges(): Promise<void> {
    try {
      await this.messages.whileLoading('Saving notification settings…', async () => {
        await this.requests.saveNotifications(this.settings()!);
        await this.follows.updateFollowedJobs(this.jobs() ?? [], this.followedJobs());
        await this.follows.updateFollowedAccounts(this.accounts, this.followedAccounts());
      });
    } catch (error) {
      const failed = 'There was an error saving your notification settings';
      await this.messages.alert({ message: failureText(error, failed) });
      return;
    }
    await this.stack.close(true);
  }

  private async getUserNotificationSettings(): Promise<void> {
    const failed = 'There was an error loading your notification settings';
    const loaded = await this.loadOrLeave('Loading notification settings…', failed, async () => {
      // The fourth request has no result here because it fills its own signals and catches its own
      // errors. If one of the other three fails, the whole loading fails.
      const [{ totalSize, records }, accounts, excluded] = await Promise.all([
        this.requests.getUserNotificationSettings(),
        this.generalData.getPermissibleAccounts(false),
        this.follows.getAccountsExcludedFromNotifications(),
        this.loadJobs(),
      ]);
      // Thrown inside the loader's callback, so that it is handled like a failed request.
      if (totalSize !== 1) throw new Error('The user has no settings');
      return { settings: records[0], accounts, excluded };
    });
    if (!loaded) return;
    const { settings, accounts, excluded } = loaded;
    const excludedIds = new Set(excluded.map((each) => each.Account__c));
    this.accounts = accounts;
    // The backend names the accounts left out, so the followed ones are the rest: of accounts A, B
    // and C with B excluded, A and C are followed.
    this.followedAccounts.set(new Set(accounts.filter(({ Id }) => !excludedIds.has(Id))));
    this.settings.set(settings);
  }

  protected async tryJobsAgain(): Promise<void> {
    // Needs no error handling of its own, as a failure ends up in the signal that holds it.
    await this.messages.whileLoading('Loading jobs…', () => this.loadJobs());
  }

  /**
   * Never rejects when a request fails, so the preferences and accounts can still be shown and
   * saved without the jobs.
   */
  private async loadJobs(): Promise<void> {
    this.jobsFailure.set(undefined);
    try {
      const [jobs, followed] = await Promise.all([this.follows.getAllJobsToFollow(), this.follows.getFollowedJobs()]);
      const followedIds = new Set(followed.map((each) => each.Job__c));
      // Follows of jobs that aren't in the list are dropped here: with jobs 1 and 2 and follows of
      // 2 and 3, only job 2 is in the set.
      this.followedJobs.set(new Set(jobs.filter(({ Id }) => followedIds.has(Id))));
      // Set only after both requests succeeded, so a defined list comes with its follows.
      this.jobs.set(jobs);
    } catch (error) {
      logFault(error);
      this.jobsFailure.set(error);
    }
  }

  private async checkPermissionState(): Promise<void> {
    if (await this.push.isAllowed()) this.pushEnabled.set(true);
  }
}
