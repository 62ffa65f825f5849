/*
 * Edits a working copy of the three tab titles, held in a signal from which the titles on offer at
 * each place are derived. Choices stay on this page until they are applied. Applying posts them to
 * the backend first, and only after that succeeds updates the user in the general data and
 * announces the new tabs, so a failed save leaves both untouched.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../components/page-header/page-header.component';
import { EventBus } from '../../services/events';
import { Messages } from '../../services/messages';
import { BackendClient } from '../../services/organisation/backend-client';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { offeredTitles, tabChoice } from '../tabs/tab-choice';
import { TabsUtil } from '../tabs/tabs-util';

/** Lets the user choose the three tabs between Home and More. */
@Component({
  selector: 'page-tab-bar-config',
  imports: [
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    NgTemplateOutlet,
    PageButtonComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './tab-bar-config.page.html',
  styleUrl: './tab-bar-config.page.scss',
})
export class TabBarConfigPage {
  private readonly backend = inject(BackendClient);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly tabsUtil = inject(TabsUtil);

  /**
   * Must stay above the fields below: initialisers run from top to bottom, and several of them
   * read it.
   */
  private readonly permissions = this.generalData.getPermissions();
  private readonly titles = this.tabsUtil.getPermissiblePages(this.permissions).map(({ title }) => title);
  protected readonly displayProductBuilderControl = this.tabsUtil.showsBuilder(this.permissions);
  /**
   * Only the labels shift with the builder, not the indexes: place 1 is "Fourth Tab" with it and
   * "Third Tab" without.
   */
  protected readonly labels = this.displayProductBuilderControl
    ? ['Second Tab', 'Fourth Tab', 'Fifth Tab']
    : ['Second Tab', 'Third Tab', 'Fourth Tab'];

  protected readonly newTabs = signal(
    tabChoice(this.generalData.getContact(), this.tabsUtil.customTabTitles(this.permissions)),
  );
  protected readonly options = computed(() =>
    this.newTabs().map((_, place) => offeredTitles(this.titles, this.newTabs(), place)),
  );

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Tab Bar Config');
  }

  /**
   * Copies the array with one place replaced, since a signal takes the same array for no change.
   * An empty title is stored as null, which stands for no choice.
   */
  protected choose(place: number, title: string): void {
    this.newTabs.update((tabs) => tabs.with(place, title || null));
  }

  protected async applyChanges(): Promise<void> {
    const [tab1, tab2, tab3] = this.newTabs();
    try {
      await this.messages.whileLoading('Saving custom tabs…', () =>
        this.backend.apex('POST', '/Mobile/SaveCustomTabs', { tab1, tab2, tab3 }),
      );
    } catch {
      await this.messages.alert({
        message: 'There was an error saving your custom tabs. Please try again later',
      });
      // The choice stays in the signal, so the user can apply it again.
      return;
    }
    const user = this.generalData.getUser();
    // The contact's fields take undefined, not null, for a place without a choice.
    const [Mobile_Tab_1__c, Mobile_Tab_2__c, Mobile_Tab_3__c] = this.newTabs().map((title) => title ?? undefined);
    const Contact = { ...user.Contact, Mobile_Tab_1__c, Mobile_Tab_2__c, Mobile_Tab_3__c };
    this.generalData.patch({ user: { ...user, Contact } });
    this.events.publish('tabConfigUpdated', this.newTabs());
  }
}
