/*
 * Opens one of two pages and waits for it to close, then shows a toast if that page handed back a
 * truthy result. The page keeps no data of its own; the result of `stack.open` is all it learns
 * about what happened there. Both paths end in `confirm`, so the two messages look and last the
 * same.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';

/** Leads to the user's profile and password, and confirms their changes. */
@Component({
  selector: 'page-my-profile',
  imports: [HeaderNavComponent, IonContent, IonIcon, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header headerText="My Profile" />
      <nav class="rows" aria-label="My Profile">
        <button type="button" class="row" (click)="openUpdateProfilePage()">
          <span class="text">Update Profile</span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
        <button type="button" class="row" (click)="openChangePasswordPage()">
          <span class="text">Change Password</span>
          <ion-icon class="forward" name="zuv-arrow-forward" aria-hidden="true" />
        </button>
      </nav>
    </ion-content>
  `,
})
export class MyProfilePage {
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly stack = injectPageStack();

  /**
   * Ionic calls this on each entry, so coming back from one of the two pages counts as another
   * view.
   */
  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'My Profile');
  }

  /**
   * The promise settles when the opened page closes, not when it appears. Leaving without saving
   * gives no `true`, and so no toast.
   */
  protected async openUpdateProfilePage(): Promise<void> {
    if (await this.stack.open('UpdateProfilePage')) await this.confirm('Your Profile has been updated.');
  }

  protected async openChangePasswordPage(): Promise<void> {
    if (await this.stack.open('ChangePasswordPage')) await this.confirm('Your Password has been changed.');
  }

  /**
   * Stays up for 5000 ms, five seconds, unless the user taps OK sooner.
   */
  private async confirm(message: string): Promise<void> {
    await this.messages.toast({ message, duration: 5000, buttons: ['OK'] });
  }
}
