import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { StringUtil } from '../../../models/string-util';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { MyListsRequests } from '../my-lists-requests';

const MAX_NAME_LENGTH = 250;

/** Gives a list a new name, and closes with it. */
@Component({
  selector: 'page-my-list-details-name',
  imports: [FormRowComponent, HeaderNavComponent, IonContent, IonFooter, PageButtonComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideCart />
    <ion-content>
      <page-header headerText="Rename List" showButton buttonLabel="Clear" (buttonClick)="change('')" />
      <form-row label="List Name" hideLabel [error]="listNameError() && 'List Name Cannot Be Empty'">
        <textarea
          #field
          enterkeyhint="done"
          [attr.maxlength]="longest"
          [value]="name()"
          (input)="change(field.value)"
          (keydown.enter)="$event.preventDefault(); field.blur()"
        ></textarea>
      </form-row>
      <p class="count" aria-live="polite">{{ charCount() }}</p>
    </ion-content>
    <ion-footer>
      <page-button label="Save New Name" (buttonClick)="saveName()" />
    </ion-footer>
  `,
  styles: `
    .count {
      margin-block: 8px;
      padding: 0 16px;
      color: var(--zuv-muted);
      text-align: right;
    }
  `,
})
export class MyListDetailsNamePage {
  declare readonly closesWith: string;
  readonly listId = input.required<string>();
  readonly listName = input.required<string>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(MyListsRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly longest = MAX_NAME_LENGTH;
  protected readonly name = linkedSignal(() => this.listName());
  protected readonly charCount = computed(() => MAX_NAME_LENGTH - this.name().length);
  protected readonly listNameError = signal(false);

  constructor() {
    askBeforeLosing(() => this.name() !== this.listName());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'My List Details Name');
  }

  protected change(name: string): void {
    this.name.set(name);
    if (name) this.listNameError.set(false);
  }

  protected async saveName(): Promise<void> {
    const name = this.name();
    this.listNameError.set(StringUtil.isBlank(name));
    if (this.listNameError()) return;
    try {
      await this.messages.whileLoading('Saving new list name…', () => this.requests.renameMyList(this.listId(), name));
    } catch (error) {
      await this.messages.alert({ message: failureText(error, 'There was an error saving the new name.') });
      return;
    }
    await this.stack.close(name);
  }
}
