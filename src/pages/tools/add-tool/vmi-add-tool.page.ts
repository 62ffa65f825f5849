/*
 * Holds one form for a tool's details and maintenance, filled from the tool passed in or left at
 * its defaults for a new one. A photo taken here stays a local file, held in a signal, until the
 * user saves. Saving sends the fields first and the photo second, because the upload needs the
 * tool's id. The page closes with the tool once both steps succeed; if just the photo fails, the
 * saved tool is remembered, so a further try edits it and leaving still hands it to the page
 * below. Local photo files are removed when they are refused, replaced or left behind by the
 * closing page.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import type { OnDestroy, OnInit } from '@angular/core';
import { FormBuilder, ReactiveFormsModule } from '@angular/forms';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { CheckedFormDirective } from '../../../components/checked-form/checked-form.directive';
import { FormUtil, untilToday } from '../../../components/custom-form-item/form-util';
import { DateFieldComponent } from '../../../components/date-field/date-field.component';
import { EnterEndsFieldDirective } from '../../../components/enter-ends-field.directive';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { ModalHeaderComponent } from '../../../components/modal-header/modal-header.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import { reasonGiven } from '../../../services/backend-error';
import { DataUtil } from '../../../services/data-util';
import { CameraUtil } from '../../../services/device/camera-util';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { failureText } from '../../../services/organisation/changes';
import { dayOf } from '../../stock-work/tool-records';
import type { ToolForm, VmiTool, VmiToolCatalog } from '../../stock-work/tool-records';
import { ToolPhotos } from '../tool-photos';
import { ToolRequests } from '../tool-requests';

/**
 * Compared with the lower-cased type of the file, so entries here must be lower case: “image/JPEG”
 * matches, “image/gif” does not.
 */
const PHOTO_TYPES = ['image/jpeg', 'image/png', 'image/webp'];
/**
 * 204,800 bytes, and the limit itself still passes: 204,800 is accepted, 204,801 is refused. The
 * alert in takePhoto names the same limit as 200KB, so change both together.
 */
const LARGEST_PHOTO = 200 * 1024;

/** Adds a tool to a catalog or changes it, with a photo; closes with it once all is saved. */
@Component({
  selector: 'page-vmi-add-tool',
  imports: [
    CheckedFormDirective,
    DateFieldComponent,
    EnterEndsFieldDirective,
    FormRowComponent,
    HeaderNavComponent,
    IonContent,
    IonFooter,
    IonIcon,
    ModalHeaderComponent,
    PageButtonComponent,
    PageHeaderComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './vmi-add-tool.page.html',
  styles: `
    @use '../../../components/action-tiles';

    img {
      width: 100%;
      max-height: 240px;
      object-fit: contain;
      background: var(--zuv-band);
    }
    .actions {
      grid-template-columns: repeat(auto-fit, minmax(0, 1fr));
    }
    form {
      padding-bottom: 24px;
    }
  `,
})
export class VmiAddToolPage implements OnInit, OnDestroy {
  /**
   * Exists for the type checker alone and has no value at run time. The page stack below takes its
   * type from it, so close() accepts a VmiTool and nothing unrelated.
   */
  declare readonly closesWith: VmiTool;
  readonly account = input.required<AccountSummary>();
  readonly catalog = input.required<VmiToolCatalog>();
  /** The one to change; without it a new one is added. */
  readonly tool = input<VmiTool>();

  private readonly camera = inject(CameraUtil);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly photos = inject(ToolPhotos);
  private readonly requests = inject(ToolRequests);
  private readonly stack = injectPageStack<this['closesWith']>();

  // What it shows

  protected readonly thisYear = () => new Date().getFullYear();
  protected readonly checked = viewChild.required(CheckedFormDirective);
  protected readonly isKeyboardOpen = inject(SoftKeyboard).isOpen;
  protected readonly problemAlert = {
    message: 'Please check to make sure all required fields are filled out correctly.',
  };
  /**
   * The controls can hold null as far as their types go, which is why problemIn falls back to an
   * empty string. Each name here must also appear in the setValue call of ngOnInit.
   */
  protected readonly form = inject(FormBuilder).group({
    mfrCode: ['', FormUtil.check('Mfr Code', { required: true }, { maxLength: 5 })],
    catalogNumber: ['', FormUtil.check('Catalog #', { required: true }, { maxLength: 60 })],
    assetNumber: ['', FormUtil.check('Asset #', { required: true }, { maxLength: 100 }, { noSpaces: true })],
    binLocation: ['', FormUtil.check('Bin Location', { maxLength: 30 })],
    description: ['', FormUtil.check('Description', { maxLength: 100 })],
    status: false,
    maintDescription: '',
    dueDate: ['', FormUtil.check('Due Date', { dateInFuture: true })],
    lastServiced: ['', FormUtil.check('Last Serviced', untilToday)],
    emailReminder: false,
  });
  /** A new one, which is not sent yet. */
  protected readonly photo = signal<{ url: string; type: string } | undefined>(undefined);
  /**
   * For a new tool the params are undefined, so the loader does not run and the resource stays
   * idle. When the input changes, the signal aborts the load that is still under way.
   */
  private readonly storedPhoto = resource({
    params: () => this.tool(),
    loader: ({ params: tool, abortSignal }) => this.photos.find(tool, abortSignal),
  });
  /**
   * A photo just taken wins over the stored one, and removing it brings the stored one back.
   * hasValue() is asked first, so a load that is running or has failed counts as no stored
   * picture.
   */
  protected readonly picture = computed(() => {
    const stored = this.storedPhoto.hasValue() ? this.storedPhoto.value() : undefined;
    return (
      DataUtil.getSanitizedFileUrl(this.photo()?.url) ??
      DataUtil.getSanitizedImgData(stored?.image, stored?.contentType)
    );
  });

  // What the user can do

  protected async takePhoto(): Promise<void> {
    // A rejected camera call is treated like no picture: the method ends without an alert and an
    // earlier photo stays as it was.
    const url = await this.camera.takePicture(true).catch(() => null);
    if (!url) return;
    // If the file can't be examined, the empty type is not among the known ones, so the file is
    // removed and the user reads that its type is not supported.
    const { size, type } = await this.camera.getFileInfo(url).catch(() => ({ size: 0, type: '' }));
    const isKnown = PHOTO_TYPES.includes(type.toLowerCase());
    // The page may have been destroyed while the camera was open. ngOnDestroy has then already
    // cleaned up, so a photo set now would leave its file behind with nothing to remove it.
    if (isKnown && size <= LARGEST_PHOTO && !this.isGone) {
      // Must come before the set: afterwards the signal no longer knows the url of the previous
      // file, and the new file would be the one removed.
      this.removePhoto();
      this.photo.set({ url, type });
      return;
    }
    // Refused files, and those that arrive after the page has gone, were never put in the signal,
    // so they have to be removed here. A photo accepted earlier is kept.
    this.camera.removePicture(url);
    if (this.isGone) return;
    // The type decides the text before the size does: a JPEG of 300 KB is called too large, while
    // a GIF is called unsupported whatever its size.
    await this.messages.alert({
      message: isKnown
        ? 'File size is too large. Please use an image that is no more than 200KB in size.'
        : 'File type is not supported. Please use a .jpeg, .jpg, .png, or .webp image file.',
    });
  }

  /**
   * Drops the local file together with the signal's reference to it, and does nothing harmful when
   * there is none. A photo already stored for the tool is not touched.
   */
  protected removePhoto(): void {
    const photo = this.photo();
    if (photo) this.camera.removePicture(photo.url);
    this.photo.set(undefined);
  }

  /**
   * On failure the page stays open with everything entered, ready for another try. Closing stands
   * outside the try block, so a problem there is not reported as a failed save.
   */
  protected async save(): Promise<void> {
    let tool: VmiTool;
    try {
      const loading = this.tool() ? 'Updating tool…' : 'Adding tool…';
      tool = await this.messages.whileLoading(loading, () => this.saveToolAndPhoto());
    } catch (error) {
      await this.messages.alert({ message: this.problemIn(error) });
      return;
    }
    await this.stack.close(tool);
  }

  /**
   * Turns a failed save into text for the user: first the two known complaints about the asset
   * number, then the backend's own reason, then a general text.
   */
  private problemIn(error: unknown): string {
    const text = reasonGiven(error, { alwaysForUsers: true }) ?? '';
    const assetNumber = this.form.getRawValue().assetNumber ?? '';
    // The number may be taken by this very tool, when an earlier attempt got through late. The
    // user is then sent to the existing tool instead of being told to pick another number.
    if (/AssetNumber already exist/i.test(text))
      return this.requests.savedLate.has(assetNumber)
        ? `Your tool “${assetNumber}” has been saved after all. To change it, please open it in its catalog, where a` +
            ' filter shows the inactive ones, too.'
        : 'This Asset Number is already in use. Please use a different a different number.';
    if (/Only Alphabets and Numbers allowed for AssetNumber/i.test(text))
      return 'Asset Number can only contain letters and numbers.';
    // Uses || because text is an empty string when no reason was given, and ?? would let that
    // through as an empty alert.
    return text || failureText(error, 'An error has occurred. Please try again.');
  }

  /** Already there, though its photo may have failed: a further try changes it. */
  private saved?: VmiTool;

  private async saveToolAndPhoto(): Promise<VmiTool> {
    const account = this.account();
    const { toolCatalogId } = this.catalog();
    const form = this.form.getRawValue() as ToolForm;
    // The saved tool goes before the input, which stays undefined for a new tool. Example: adding
    // gives toolId “7”, the upload fails, and the user saves again; known is now tool “7”, so it
    // is edited and not added twice.
    const known = this.saved ?? this.tool();
    // this.saved is set as soon as the request succeeds and before the photo is sent, so a failing
    // upload can't lose it.
    const tool = (this.saved = known
      ? await this.requests.editTool(account, toolCatalogId, form, known.toolId)
      : await this.requests.addTool(this.form, account, toolCatalogId, form));
    const photo = this.photo();
    // Without a new photo nothing is uploaded, and the tool is finished after its fields.
    if (photo) {
      const content = await this.camera.getBase64FromImageFile(photo.url, true);
      await this.requests.uploadVmiToolImage(account, tool.toolId, content, photo.type);
      // Reached only after a successful upload, since a failure above leaves the method first.
      this.photos.forget(tool);
    }
    return tool;
  }

  // How it opens and goes

  private isGone = false;

  constructor() {
    // Passed as functions because nothing is saved yet when the constructor runs; the answer has
    // to reflect the moment of leaving.
    this.stack.askBeforeLeaving(
      () => !!this.saved,
      () => {
        void this.stack.close(this.saved); // only its photo is not: the page below must know
        return false;
      },
    );
  }

  /**
   * Inputs are not set yet in the constructor, so the form is filled here. A new tool keeps the
   * defaults of the group.
   */
  ngOnInit(): void {
    const tool = this.tool();
    if (!tool) return;
    // setValue throws if a control is missing or unknown, so a control added to the group needs a
    // line here too. Two names differ: maintDescription comes from maintenanceType and
    // emailReminder from maintReminder.
    this.form.setValue({
      mfrCode: tool.mfrCode ?? '',
      catalogNumber: tool.catalogNumber ?? '',
      assetNumber: tool.assetNumber,
      binLocation: tool.binLocation ?? '',
      description: tool.description ?? '',
      status: !!tool.isActive,
      maintDescription: tool.maintenanceType ?? '',
      dueDate: dayOf(tool.maintenanceDueDate),
      lastServiced: dayOf(tool.lastServiceDate),
      emailReminder: !!tool.maintReminder,
    });
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Add Tool');
  }

  /**
   * Runs after a successful save as well as after giving up. The flag tells a takePhoto that is
   * still waiting to remove its file itself.
   */
  ngOnDestroy(): void {
    this.isGone = true;
    this.removePhoto();
  }
}
