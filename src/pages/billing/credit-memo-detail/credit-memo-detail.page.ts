/*
 * Loads one credit memo by its id and shows it as returned items and a list of information rows.
 * The reply is converted by `creditMemoDetail` and stored in `memoDetails`; the rows are computed
 * from that signal, so they follow it without further calls. Until the memo has arrived the signal
 * is undefined and the list of rows is empty. Tapping an item opens its own page with data already
 * at hand, so nothing is requested for it here.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { AmountPipe } from '../../../components/amount.pipe';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { accordionItems } from '../../../models/accordion-item';
import type { AccordionItem } from '../../../models/accordion-item';
import { injectEvents } from '../../../services/events';
import { injectDetailLoader } from '../../../services/navigation/detail-loader';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { BillingRequests } from '../billing-requests';
import { creditMemoDetail, jobNameAndAddress } from '../credit-memo';
import type { CreditMemoDetail, CreditMemoLineItem } from '../credit-memo';

/** The returned items of a credit memo, its amounts and its reason. */
@Component({
  selector: 'page-credit-memo-detail',
  imports: [AccordionListComponent, AmountPipe, HeaderNavComponent, IonContent, IonIcon, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './credit-memo-detail.page.html',
  styleUrl: '../../../components/_note.scss',
})
export class CreditMemoDetailPage implements OnInit {
  /**
   * Angular sets this after the constructor has run, and reading a required input before then
   * throws. That is why loading starts in `ngOnInit`.
   */
  readonly memoId = input.required<string>();

  private readonly events = injectEvents();
  private readonly generalData = inject(GeneralDataService);
  private readonly requests = inject(BillingRequests);
  private readonly loadOrLeave = injectDetailLoader();
  private readonly stack = injectPageStack();

  /**
   * Read once when the page is created; later changes to the permissions do not show here.
   */
  protected readonly permissions = this.generalData.getPermissions();
  protected readonly memoDetails = signal<CreditMemoDetail | undefined>(undefined);
  /**
   * Worked out again only when `memoDetails` changes, not at each check of the view.
   */
  protected readonly creditMemoInformationItems = computed(() => {
    const memo = this.memoDetails();
    return memo ? this.informationOf(memo) : [];
  });

  ngOnInit(): void {
    void this.getMemoDetails();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Credit Memo Detail');
  }

  protected openMemoItem(memoItem: CreditMemoLineItem): void {
    // The `!` counts on the memo being loaded: called earlier, this would throw. `displayCd` and
    // `srNumber` belong to the whole memo, so they are passed along with the single item.
    const { displayCd, srNumber } = this.memoDetails()!;
    void this.stack.open('CreditMemoItemPage', { memoItem, displayCd, srNumber });
  }

  private async getMemoDetails(): Promise<void> {
    // The conversion is part of the loading function, so an error in it reaches the loader just as
    // a failed request does.
    const load = async () => creditMemoDetail(await this.requests.getCreditMemoDetail(this.memoId()));
    const memo = await this.loadOrLeave(
      'Loading credit memo details…',
      'There was an error loading the credit memo',
      load,
    );
    // Without a memo the signal stays undefined, and no rows are built.
    if (memo) this.memoDetails.set(memo);
  }

  private informationOf(memo: CreditMemoDetail): AccordionItem[] {
    // The order here is the order of the rows. 'Customer Order Number' is written out in full
    // between the two groups because it depends on a setting, while the others are given as plain
    // label and value pairs. For the salesperson, number '12' and name 'Ann' give '12 Ann'; the
    // `?? ''` keeps the word "undefined" out when either is missing.
    return [
      ...accordionItems({
        'Date of Credit': memo.shipDate,
        'Reason for Return': memo.reason,
        'Job Name and Address': jobNameAndAddress(memo),
        'Shipping Information': memo.shipPayType,
        'Ship Via': memo.shipMethod,
        'Disposition of Stock': memo.dispositionCode,
        'Method of Refund': memo.paymentType,
      }),
      {
        key: 'Customer Order Number',
        value: memo.customerPONumber,
        condition: this.generalData.getIsCpnEnabled(),
      },
      ...accordionItems({
        'Order Date': memo.createdOn,
        'Account #': memo.accountNumber,
        Salesperson: `${memo.outsideSalesPersonNumber ?? ''} ${memo.writtenByName ?? ''}`,
      }),
    ];
  }
}
