/*
 * Collects product, catalog number and photo in a draft that this page creates, and hands that
 * same draft to the quote request page. Scanning and the camera write into it, and `problem` is
 * derived from it. The page owns the photo file and removes it when it is destroyed, even if the
 * camera returns later than that.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import type { OnDestroy } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { injectProblemAlert } from '../../../components/checked-form/problem-alert';
import { CodeInputDirective } from '../../../components/code-input.directive';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { scanProductCode } from '../../../components/scanner-backdrop/scan-product-code';
import { DataUtil } from '../../../services/data-util';
import { CameraUtil } from '../../../services/device/camera-util';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { RepairRequestDraft } from '../repair-drafts';

const LONGEST_NUMBER = 55;

/** The first step of a request: the broken thing. What the user enters for the request lives as long as this page. */
@Component({
  selector: 'page-repair-warranty-add-product',
  imports: [
    CodeInputDirective,
    FormRowComponent,
    FormsModule,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    PageButtonComponent,
    PageHeaderComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './add-product.page.html',
  styleUrl: './add-product.page.scss',
})
export class RepairWarrantyAddProductPage implements OnDestroy {
  private readonly alertProblem = injectProblemAlert();
  private readonly camera = inject(CameraUtil);
  private readonly events = injectEvents();
  private readonly stack = injectPageStack();

  protected readonly draft = new RepairRequestDraft();
  protected readonly details = this.draft.details;
  protected readonly photo = computed(() => DataUtil.getSanitizedFileUrl(this.details().photo));

  /** Once the user has tried to go on, it is marked until it is right. */
  private readonly tried = signal(false);
  /**
   * Too long a number is reported at once: 55 characters pass, 56 do not. A missing one is
   * reported after an attempt to go on, or once the field was filled and emptied again: '' counts,
   * undefined does not. Without a problem the result is false.
   */
  protected readonly problem = computed(() => {
    const { catalogNumber } = this.details();
    if ((catalogNumber?.length ?? 0) > LONGEST_NUMBER) return `At most ${LONGEST_NUMBER} characters, please.`;
    const isMissing = !catalogNumber && (this.tried() || catalogNumber !== undefined);
    return isMissing && 'Please enter a catalog number.';
  });

  constructor() {
    // Empty texts and unset details do not count as something to lose.
    askBeforeLosing(() => Object.values(this.details()).some(Boolean));
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'RepairWarrantyAddProduct');
  }

  protected async scanBarcode(): Promise<void> {
    const upc = await scanProductCode(this.stack, this.events);
    const product = upc && (await this.stack.open('RepairWarrantyAddProductSearchPage', { upc }));
    // Ends here both when the scan gave no code and when the search page returned no product; the
    // draft stays as it was.
    if (!product) return;
    const { catalogNumber, manufacturerCode } = product;
    // Number and manufacturer are spread in only if the product has them, so an empty one does not
    // wipe out what the user typed.
    this.draft.change({
      product,
      ...(catalogNumber && { catalogNumber }),
      ...(manufacturerCode && { manufacturerCode }),
    });
  }

  protected async takePhoto(): Promise<void> {
    const photo = await this.camera.retakePicture(this.details().photo);
    if (photo) this.draft.change({ photo });
    // If the page was destroyed while the camera was open, `ngOnDestroy` has already run and could
    // not know this photo, so it is removed here.
    if (photo && this.isGone) this.camera.removePicture(photo);
  }

  protected async addProductToRequest(): Promise<void> {
    // Set before `problem` is read, as an untouched number counts as missing only from now on.
    this.tried.set(true);
    if (!this.problem()) {
      await this.stack.open('RepairWarrantyQuoteRequestPage', { draft: this.draft });
      return;
    }
    const message = 'Please enter your product’s Catalog Number.';
    await this.alertProblem({ message });
  }

  private isGone = false;

  /** Also after the request was sent: nobody needs the photo any more. */
  ngOnDestroy(): void {
    this.isGone = true;
    const { photo } = this.details();
    if (photo) this.camera.removePicture(photo);
  }
}
