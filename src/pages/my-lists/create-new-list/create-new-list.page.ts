import { ChangeDetectionStrategy, Component, inject, input, linkedSignal, signal, viewChild } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { ProductSearchResult } from '../../../models/product-search-result';
import { StringUtil } from '../../../models/string-util';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { ListAdditions } from '../list-additions';
import { MyListTreeComponent } from '../my-list-tree/my-list-tree.component';
import { MyListsRequests } from '../my-lists-requests';
import { ProductAdditionComponent } from '../product-addition/product-addition.component';

/** Makes a new list: empty, or from the page that adds to lists, with what is to be added. */
@Component({
  selector: 'page-create-new-list',
  imports: [
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    MyListTreeComponent,
    PageButtonComponent,
    PageHeaderComponent,
    ProductAdditionComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" [hideCart]="stack.isModal" />
    <ion-content>
      <page-header headerText="Create New List" />
      @if (product(); as product) {
        <product-addition [product]="product" [(qty)]="quantity" />
      }
      <form-row label="List Name" hideLabel>
        <input
          #name
          enterkeyhint="done"
          autocomplete="off"
          placeholder="Enter a List Name"
          [value]="listName()"
          (input)="listName.set(name.value)"
          (keydown.enter)="name.blur()"
        />
      </form-row>
      <form-row label="Has Parent?">
        <span class="state">{{ hasParent() ? 'Yes' : 'No' }}</span>
        <input #toggle type="checkbox" role="switch" [checked]="hasParent()" (change)="toggleParent(toggle.checked)" />
      </form-row>
      <div [hidden]="!hasParent()">
        <page-header isMidPageHeader headerText="Select Parent" />
        <my-list-tree [selectedParentId]="selectedParentId()" (chosen)="selectedParentId.set($event.Id)" />
      </div>
    </ion-content>
    @if (!keyboard.isOpen()) {
      <ion-footer>
        <page-button label="Save List" (buttonClick)="save()" />
      </ion-footer>
    }
  `,
  styles: `
    .state {
      margin-left: auto;
    }
  `,
})
export class CreateNewListPage {
  readonly parentId = input<string>();
  readonly product = input<ProductSearchResult>();
  readonly qty = input<number | ''>();
  readonly quoteId = input<string>();
  /** A record whose items all go into the new list. */
  readonly idToAdd = input<string>();

  private readonly additions = inject(ListAdditions);
  private readonly events = inject(EventBus);
  protected readonly keyboard = inject(SoftKeyboard);
  private readonly messages = inject(Messages);
  private readonly requests = inject(MyListsRequests);
  private readonly addition = viewChild(ProductAdditionComponent);
  /** The list just created. Another tap while its page opens must not create a second one. */
  private createdId?: string;

  protected readonly stack = injectPageStack();
  protected readonly quantity = linkedSignal(() => this.qty() || '');
  protected readonly listName = signal('');
  protected readonly hasParent = linkedSignal(() => !!this.parentId());
  protected readonly selectedParentId = linkedSignal(() => this.parentId());

  constructor() {
    askBeforeLosing(() => !this.createdId && !!this.listName());
  }

  ionViewDidEnter(): void {
    this.createdId = undefined;
    this.events.publish('analytics:screenview', 'Create My List');
  }

  protected toggleParent(hasParent: boolean): void {
    this.hasParent.set(hasParent);
    if (!hasParent) this.selectedParentId.set(undefined);
  }

  protected async save(): Promise<void> {
    if (this.addition()?.check() === false) return;
    const message = this.problem();
    if (message) {
      await this.messages.alert({ message });
      return;
    }
    try {
      if (this.product() || this.idToAdd()) await this.saveWithItems();
      else await this.saveEmpty();
    } catch (error) {
      await this.messages.alert({ message: failureText(error, 'There was an error saving the list.') });
    }
  }

  private problem(): string | undefined {
    if (StringUtil.isBlank(this.listName())) return 'Please enter a list name.';
    return this.hasParent() && !this.selectedParentId() ? 'Please select a parent list.' : undefined;
  }

  private async saveWithItems(): Promise<void> {
    const items = {
      product: this.product(),
      qty: Number(this.quantity()),
      quoteId: this.quoteId(),
      idToAdd: this.idToAdd(),
    };
    const list = { name: this.listName(), parentId: this.selectedParentId() };
    const message = await this.messages.whileLoading('Saving list…', () => this.additions.add(items, list));
    await this.stack.closeModal();
    await this.messages.toast({ message, buttons: ['OK'] });
  }

  private async saveEmpty(): Promise<void> {
    this.createdId ??= await this.messages.whileLoading('Saving list…', () =>
      this.requests.createMyList(this, this.listName(), this.selectedParentId()),
    );
    void this.stack.open('MyListDetailsPage', { listId: this.createdId, newList: true });
  }
}
