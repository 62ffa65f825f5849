/*
 * Builds the list of tools for a checkout or return, one asset number at a time, and hands it to
 * the verification page. The tools that may take part are loaded once and shared as a promise, so
 * each look-up after that is a search in memory. Without a connection a number that can't be
 * matched is listed bare, and the next successful load fills in its details. The list can also
 * start from a failed transaction, whose faulty tools must be removed before the user can go on.
 * Entries are replaced and never changed in place, so the signals notice each update.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { BreadcrumbsHeaderComponent } from '../../../components/breadcrumbs-header/breadcrumbs-header.component';
import { BrowsingOfflineComponent } from '../../../components/browsing-offline.component';
import { askBeforeLosing } from '../../../components/checked-form/ask-before-losing';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { HeaderWarningComponent } from '../../../components/header-warning/header-warning.component';
import { LoadFailedComponent } from '../../../components/load-failed/load-failed.component';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { SkuFieldComponent } from '../../../components/sku-field/sku-field.component';
import { SkuLookUp } from '../../../components/sku-field/sku-look-up';
import { logFault } from '../../../services/backend-error';
import { DeviceUtil } from '../../../services/device-util';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { EventBus } from '../../../services/events';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { availabilityText, hasNumber, isCheckout, mayTakePart } from '../../stock-work/tool-records';
import type { ListedTool, VmiTool } from '../../stock-work/tool-records';
import type { KeptTransaction, ToolTransactionType } from '../../stock-work/work-records';
import { failText } from '../fail-text';
import { ToolPhotos } from '../tool-photos';
import { ToolRequests } from '../tool-requests';
import { ToolSummaryComponent } from '../tool-summary.component';

/** Collects tools to be taken or returned by their asset numbers. Without a connection it takes any number. */
@Component({
  selector: 'page-vmi-tool-check-in-out-scan',
  imports: [
    BreadcrumbsHeaderComponent,
    BrowsingOfflineComponent,
    HeaderNavComponent,
    HeaderWarningComponent,
    IonContent,
    IonFooter,
    IonIcon,
    LoadFailedComponent,
    PageButtonComponent,
    PageHeaderComponent,
    SkuFieldComponent,
    ToolSummaryComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './vmi-tool-check-in-out-scan.page.html',
  styleUrl: './vmi-tool-check-in-out-scan.page.scss',
})
export class VmiToolCheckInOutScanPage {
  readonly type = input.required<ToolTransactionType>();
  /** The id of the account's record. */
  readonly accountId = input.required<string>();
  /** A failed transaction that is being mended. */
  readonly kept = input<KeptTransaction>();

  private readonly device = inject(DeviceUtil);
  private readonly events = inject(EventBus);
  private readonly messages = inject(Messages);
  private readonly photos = inject(ToolPhotos);
  private readonly requests = inject(ToolRequests);
  private readonly stack = injectPageStack();

  // What it shows

  protected readonly isOnline = this.device.isOnline;
  protected readonly isKeyboardOpen = inject(SoftKeyboard).isOpen;
  protected readonly availabilityText = availabilityText;
  protected readonly failText = failText;
  protected readonly out = computed(() => isCheckout(this.type()));
  protected readonly lookUp = new SkuLookUp<ListedTool>((sku) => this.find(sku));
  /**
   * The answer of the look-up is either a tool or a word such as 'failed' or 'unknown'. Only an
   * object counts as a tool.
   */
  protected readonly found = computed(() => {
    const answer = this.lookUp.answer();
    return typeof answer === 'object' ? answer : undefined;
  });
  /**
   * Gives nothing until there is an answer. An empty field comes first, so blank input is called
   * missing and not invalid, whatever the answer was.
   */
  protected readonly skuProblem = computed(() => {
    const answer = this.lookUp.answer();
    if (answer && !this.lookUp.sku().trim()) return 'SKU is required.';
    if (answer === 'failed') return 'This asset number could not be looked up. Check your connection and try again.';
    return answer === 'unknown' && 'Please enter a valid asset number.';
  });
  /**
   * Starts with the tools of the kept transaction, or empty, and can then be edited freely. A new
   * value of `kept` would start the list afresh and drop the edits.
   */
  protected readonly tools = linkedSignal<readonly ListedTool[]>(() => this.kept()?.tools ?? []);
  protected readonly hasErrors = computed(() => this.tools().some(({ failReason }) => failReason));

  // What the user can do

  protected async addToolToList(): Promise<void> {
    // Must come before the check for duplicates: a number that was just added is in the list
    // already, and a second press would otherwise raise the alert.
    if (this.lookUp.isJustTaken()) return;
    const sku = this.lookUp.sku();
    if (this.tools().some(hasNumber(sku))) {
      await this.messages.alert({ message: 'A tool with this SKU has already been added to the request' });
      return;
    }
    // A tool that the field has already found is used at once. Otherwise the look-up runs now,
    // behind a loading message, and may end in a word instead of a tool.
    const tool = this.found() ?? (await this.messages.whileLoading('Checking tool…', () => this.lookUp.look()));
    if (typeof tool !== 'object') {
      const message =
        tool === 'failed'
          ? 'Your tools could not be loaded. Check your connection and try again.'
          : 'Please check to make sure all required fields are filled out correctly.';
      await this.messages.alert({ message });
      return;
    }
    this.tools.update((tools) => [...tools, tool]);
    this.lookUp.take(sku);
    void this.messages.toast({ message: 'Item has been added.', buttons: ['OK'] });
    // It stays with the tool when the connection is lost.
    const toolImage = await this.photos.find(tool);
    // The replacement is keyed by the very object that was added. If the user has removed the tool
    // while the photo was fetched, nothing matches and it does not come back.
    if (toolImage) this.replace(new Map([[tool, { ...tool, toolImage }]]));
  }

  protected async removeTool(tool: ListedTool): Promise<void> {
    const question = {
      header: 'Remove Item',
      message: 'Are you sure you want to remove this item from the request?',
    };
    if (!(await this.messages.confirm(question, 'Remove', 'Cancel'))) return;
    // Compares asset numbers and not objects, because the entry may have been replaced by a fuller
    // one while the question was open.
    this.tools.update((tools) => tools.filter(({ assetNumber }) => assetNumber !== tool.assetNumber));
    void this.messages.toast({ message: 'Item has been removed.', buttons: ['OK'] });
  }

  protected async goToVerification(): Promise<void> {
    if (this.hasErrors()) await this.messages.alert({ message: 'Please remove tools with errors before continuing.' });
    else {
      // Takes the signals off the page first and reads them in the next line, so the verification
      // page gets plain values as they are at this moment.
      const { type, accountId, kept, tools } = this;
      const params = { type: type(), accountId: accountId(), kept: kept(), tools: tools() };
      void this.stack.open('VmiToolCheckInOutVerificationPage', params);
    }
  }

  // How it finds tools

  protected readonly state = signal<'loading' | 'loaded' | undefined>(undefined);
  protected readonly failure = signal<unknown>(undefined);
  /**
   * Holds the load that is running or has succeeded. It is empty before the first load and after a
   * failed one.
   */
  private known?: Promise<VmiTool[]>;

  constructor() {
    // The user is asked only if the list holds a tool that the kept transaction lacks. An empty
    // list passes `every`, and so does a kept list from which tools were only removed. In a new
    // transaction any tool at all counts as a loss.
    const isKept = ({ assetNumber }: ListedTool) => this.kept()?.tools.some(hasNumber(assetNumber));
    askBeforeLosing(() => !this.tools().every(isKept));
    effect(() => {
      // Only the connection should trigger this effect. Loading reads the account id and other
      // signals as it starts, and without `untracked` they would become triggers too.
      if (this.isOnline()) untracked(() => this.loadToolsIfNeeded());
    });
  }

  /**
   * Covers coming back to the page after a failed load, when the connection has not changed and
   * the effect stays still. If a load is running or done, this does nothing new.
   */
  ionViewWillEnter(): void {
    if (this.isOnline()) this.loadToolsIfNeeded();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Check In Out Scan');
  }

  /**
   * The error is only logged here, since loadTools has already put it into `failure` for the page
   * to show.
   */
  protected loadToolsIfNeeded(): void {
    this.loadTools().catch(logFault);
  }

  /** All at once, so that each further number is found without the network. */
  private loadTools(): Promise<VmiTool[]> {
    // Callers that arrive during a load share its promise and so cause no second request. A
    // failure clears the promise, which lets the next call try again, and is thrown on so that a
    // waiting look-up does not mistake it for an unknown number.
    return (this.known ??= this.getAllTools().catch((error) => {
      this.known = undefined;
      this.state.set(undefined);
      this.failure.set(error);
      throw error;
    }));
  }

  private async getAllTools(): Promise<VmiTool[]> {
    this.state.set('loading');
    this.failure.set(undefined);
    const all = await this.requests.getToolsInUse(this.accountId());
    // A tool that may not take part in this type of transaction is dropped here, so looking up its
    // number online gives the same result as a number that does not exist.
    const tools = all.filter((tool) => mayTakePart(tool, this.type()));
    this.state.set('loaded');
    // Those that were taken without a connection are only numbers yet.
    const bare = this.tools().filter(({ toolId, failReason }) => !toolId && !failReason);
    // The listed entry is spread last, so its own fields win over the loaded ones. For example, {
    // assetNumber: 'A7' } gains the toolId and description of the loaded A7 but keeps the number
    // as entered. Without a match it stays a bare number. Tools with a fail reason are left out
    // and keep it.
    this.replace(new Map(bare.map((tool) => [tool, { ...tools.find(hasNumber(tool.assetNumber)), ...tool }] as const)));
    return tools;
  }

  private async find(sku: string): Promise<ListedTool | undefined> {
    const isOnline = this.isOnline();
    // Online this waits for the load, starting one if need be. Offline it uses the tools only if
    // they are already loaded, because a load begun now would need the network.
    const known = isOnline || this.state() === 'loaded' ? (await this.loadTools()).find(hasNumber(sku)) : undefined;
    // An unmatched number is unknown when online. Offline it is accepted as a bare entry, even if
    // the tools were loaded earlier.
    return known ?? (isOnline ? undefined : { assetNumber: sku });
  }

  private replace(replacements: ReadonlyMap<ListedTool, ListedTool>): void {
    // Matches by object identity and keeps the order. Entries without a replacement stay the same
    // objects, so later replacements can still find them.
    this.tools.update((tools) => tools.map((tool) => replacements.get(tool) ?? tool));
  }
}
