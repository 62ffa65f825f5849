/*
 * Takes a keyword for the given product and has CatalogRequests store it. The keyword signal holds
 * the text between the field, the Clear button and the save; a successful save closes the modal,
 * while a failed one leaves it open with the text in place.
 */
import { ChangeDetectionStrategy, Component, ElementRef, inject, input, signal, viewChild } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { ModalHeaderComponent } from '../../../components/modal-header/modal-header.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import type { ProductSearchResult } from '../../../models/product-search-result';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { CatalogRequests } from '../catalog-requests';

/** Gives a product a name of the user's own, by which a search finds it. */
@Component({
  selector: 'page-add-product-keyword',
  imports: [FormRowComponent, IonContent, IonFooter, ModalHeaderComponent, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <modal-header headerText="Add Keyword" buttonLabel="Clear" (buttonClick)="clearKeyword()" />
    <ion-content>
      <form-row label="Keyword" hideLabel>
        <input
          #field
          enterkeyhint="done"
          autocomplete="off"
          [value]="keyword()"
          (input)="keyword.set(field.value)"
          (keydown.enter)="field.blur()"
        />
      </form-row>
    </ion-content>
    <ion-footer>
      <page-button label="Save Keyword" (buttonClick)="doAddKeyword()" />
    </ion-footer>
  `,
})
export class AddProductKeywordPage {
  readonly product = input.required<ProductSearchResult>();

  private readonly catalog = inject(CatalogRequests);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly stack = injectPageStack();
  /**
   * Can be read only once the view exists, which holds for clearKeyword(), as it is called from a
   * button of that view.
   */
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  /**
   * Bound both ways by hand: each input event writes it, and the value binding writes it back, so
   * setting it also changes the field.
   */
  protected readonly keyword = signal('');

  constructor() {
    // Passed as a function so that the text is looked at when the question arises, not when the
    // page is built.
    askBeforeLosing(() => !!this.keyword());
  }

  /**
   * The focus goes back to the field, since the tap on the button may have taken it away.
   */
  protected clearKeyword(): void {
    this.keyword.set('');
    this.field().nativeElement.focus();
  }

  protected async doAddKeyword(): Promise<void> {
    // Wrapped in a function so that the request starts inside whileLoading(), under its indicator.
    const save = () => this.catalog.saveProductKeyword(this.product().catalogNumber, this.keyword());
    try {
      await this.messages.whileLoading('Saving keyword…', save);
    } catch {
      return; // what was typed stays, to be sent again
    }
    await this.stack.closeModal();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Add Product Keyword');
  }
}
