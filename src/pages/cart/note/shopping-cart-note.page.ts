/*
 * Lets the user edit one line's note on a page of its own, sends it to the backend and closes with
 * the stored text. The draft starts as the stored note, and the difference between the two decides
 * whether leaving asks first. The saving flag runs through it all: it blocks a second request,
 * silences that question and, after a failure, is cleared so that the user can try again.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { LsiCartLine } from '../../../models/cart';
import { logFault } from '../../../services/backend-error';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { CartRequests } from '../cart-requests';

/**
 * Also the start of the countdown below the field: a note of 12 characters leaves 68.
 */
const LONGEST_NOTE = 80;

/** A line's note, which travels with the order. The page closes with the note once it is stored. */
@Component({
  selector: 'page-shopping-cart-note',
  imports: [HeaderNavComponent, IonContent, IonFooter, PageButtonComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav hideCart />
    <ion-content>
      <page-header [headerText]="title() + ' Notes'" showButton buttonLabel="Clear" (buttonClick)="note.set('')" />
      <div class="note">
        <textarea
          #field
          class="field-box"
          rows="3"
          enterkeyhint="done"
          [attr.aria-label]="title() + ' Notes'"
          [attr.maxlength]="longest"
          [value]="note()"
          (input)="note.set(field.value)"
          (keydown.enter)="$event.preventDefault(); field.blur()"
        ></textarea>
        <span aria-live="polite">{{ longest - note().length }}</span>
      </div>
    </ion-content>
    <ion-footer>
      <page-button label="Save Note" [disabled]="isSaving()" (buttonClick)="save()" />
    </ion-footer>
  `,
  styles: `
    .note {
      padding: 16px;
      color: var(--zuv-muted);
      text-align: right;
    }
    textarea {
      margin-bottom: 4px;
      padding: 12px;
      resize: none;
    }
  `,
})
export class ShoppingCartNotePage {
  /**
   * Type information for the page stack only; declare keeps it from creating a field at run time.
   */
  declare readonly closesWith: string;
  readonly lsiCartLine = input.required<LsiCartLine>();

  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly requests = inject(CartRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  protected readonly longest = LONGEST_NOTE;
  private readonly storedNote = computed(() => this.lsiCartLine().cartLine.Notes__c ?? '');
  protected readonly note = linkedSignal(() => this.storedNote());
  /**
   * Taken from the stored note, not the draft, so the title does not change while the user types.
   */
  protected readonly title = computed(() => (this.storedNote() ? 'Edit' : 'Add'));
  protected readonly isSaving = signal(false);

  constructor() {
    askBeforeLosing(() => !this.isSaving() && this.note() !== this.storedNote());
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Cart Note');
  }

  protected async save(): Promise<void> {
    if (this.isSaving()) return;
    this.isSaving.set(true);
    // The field can still be edited during the request, so the text sent is kept here and is what
    // the page closes with.
    const note = this.note();
    try {
      await this.requests.saveCartLineNote(note, this.lsiCartLine().cartLine.Id);
    } catch (error) {
      logFault(error);
      await this.messages.toast({ message: failureText(error, 'Your note could not be saved. Please try again.') });
      this.isSaving.set(false);
      return;
    }
    // The saving flag stays set after success, so the draft check does not hold up the closing. A
    // cleared note closes with an empty string, which the line actions tell apart from undefined,
    // the result that changes nothing.
    if (await this.stack.close(note)) return;
    // The user went back before the answer: the lists still show the old note.
    this.events.publish('cartLines:updated');
    this.events.publish('savedForLater:updated');
  }
}
