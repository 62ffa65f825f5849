/*
 * Puts a photographed product into the cart from a modal page. Construction starts a count of the
 * product photos already in the cart, which leads either to the camera or to an alert and the
 * closing of the page. The picture's URL, the note and the flags behind the missing-note hint are
 * signals, so the template follows them by itself. Adding turns the picture into Base64, sends it
 * with the note and the quantity, and makes the reply the active cart. The page owns its stored
 * picture and has it removed when it is destroyed.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal, viewChild } from '@angular/core';
import type { OnDestroy } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonIcon, IonToolbar } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { ModalHeaderComponent } from '../../../components/modal-header/modal-header.component';
import { NumberSelectorComponent } from '../../../components/number-selector/number-selector.component';
import { MAX_PHOTOS } from '../../../models/cart';
import { ItemQuantityUtil } from '../../../models/item-quantity-util';
import { fileNameOf } from '../../../models/photo-file';
import { DataUtil } from '../../../services/data-util';
import { CameraUtil } from '../../../services/device/camera-util';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { GoogleAnalyticsService } from '../../../services/organisation/google-analytics.service';
import { CartRequests } from '../../cart/cart-requests';

const LONGEST_NOTE = 80;

/** Orders a product by its photo, a note and a quantity: for what nobody knows the catalog number of. */
@Component({
  selector: 'page-upload-photo',
  imports: [IonButton, IonContent, IonFooter, IonIcon, IonToolbar, ModalHeaderComponent, NumberSelectorComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './upload-photo.page.html',
  styleUrl: './upload-photo.page.scss',
})
export class UploadPhotoPage implements OnDestroy {
  private readonly analytics = inject(GoogleAnalyticsService);
  private readonly camera = inject(CameraUtil);
  private readonly cart = inject(CartRequests);
  private readonly events = inject(EventBus);
  private readonly generalData = inject(GeneralDataService);
  protected readonly keyboard = inject(SoftKeyboard);
  private readonly messages = inject(Messages);
  private readonly stack = injectPageStack();

  // What it shows

  private readonly imageUrl = signal<string | undefined>(undefined);
  /**
   * Worked out again whenever a picture replaces another; before the first one, the helper gets
   * undefined.
   */
  protected readonly image = computed(() => DataUtil.getSanitizedFileUrl(this.imageUrl()));
  protected readonly note = signal('');
  protected readonly longestNote = LONGEST_NOTE;
  private readonly isNoteEdited = signal(false);
  private readonly submitAttempt = signal(false);
  /**
   * Stays false on a fresh page: an empty note counts as missing once it was edited or an attempt
   * to add was made. Typing "a" and deleting it again therefore gives true.
   */
  protected readonly isNoteMissing = computed(() => !this.note() && (this.isNoteEdited() || this.submitAttempt()));
  /** The keyboard leaves no room for the footer then, whose quantity is typed with it, too. */
  protected readonly isNoteFocused = signal(false);
  private readonly numberSelector = viewChild(NumberSelectorComponent);

  // What the user can do

  protected editNote(note: string): void {
    this.note.set(note);
    this.isNoteEdited.set(true);
  }

  protected async retakePicture(): Promise<void> {
    const taken = await this.camera.retakePicture(this.imageUrl());
    if (taken) this.imageUrl.set(taken);
    // The camera may answer after the page was destroyed. ngOnDestroy has run by then without
    // knowing this picture, so it has to be removed here.
    if (taken && this.isGone) this.camera.removePicture(taken);
  }

  protected async addToCart(): Promise<void> {
    // Set before the checks, since the return on an empty note shows no alert and leaves it to
    // isNoteMissing to explain why nothing happens.
    this.submitAttempt.set(true);
    // Held in a constant so that content and file name belong to the same picture, whatever the
    // signal holds by the time the upload runs.
    const photo = this.imageUrl();
    // Without a selector in the view this is NaN, which then goes through the quantity check like
    // a typed value.
    const quantity = Number(this.numberSelector()?.totalProduct());
    if (!this.note() || !photo) return;
    const problem = ItemQuantityUtil.problem(quantity);
    if (problem) {
      await this.messages.alert({ subHeader: problem });
      return;
    }
    try {
      await this.messages.whileLoading('Uploading…', async () => {
        const content = await this.camera.getBase64FromImageFile(photo, true);
        this.generalData.setActiveCart(
          await this.cart.saveCartLineByPhoto(this.note(), quantity, fileNameOf(photo), content),
        );
      });
    } catch (error) {
      const failed = 'An error occurred uploading the photo. Please try again.';
      await this.messages.alert({ message: failureText(error, failed) });
      return;
    }
    void this.cart.showAdded('Item added to your cart.');
    this.analytics.sendAddProductByPhotoEvent();
    this.close();
  }

  protected close(): void {
    void this.stack.closeModal();
  }

  // How it opens and goes

  private isGone = false;

  constructor() {
    // A picture or a note alone is enough to count as input; the quantity is not looked at.
    askBeforeLosing(() => !!this.imageUrl() || !!this.note());
    void this.start();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Upload Photo');
  }

  ngOnDestroy(): void {
    this.isGone = true;
    const photo = this.imageUrl();
    if (photo) this.camera.removePicture(photo);
  }

  /** Opens the camera at once if the cart can take another photo. */
  private async start(): Promise<void> {
    // A failed count becomes undefined and not 0, since 0 would pass the check below and open the
    // camera without knowledge of the cart.
    const photos = await this.messages
      .whileLoading('Loading…', () => this.cart.getNumberOfProductPhotosInCart())
      .catch(() => undefined);
    // Strictly below the limit, because the new photo adds one: at MAX_PHOTOS - 1 it is the last
    // that fits, at MAX_PHOTOS the alert follows.
    if (photos !== undefined && photos < MAX_PHOTOS) return this.retakePicture();
    await this.messages.alert(
      photos === undefined
        ? { message: 'An error occurred. Please try again.' }
        : {
            header: 'This item cannot be added',
            message: `Only ${MAX_PHOTOS} product photos can be added to a single order.`,
          },
    );
    this.close();
  }
}
