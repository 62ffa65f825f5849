/*
 * Lists the discussions page by page, opens one or starts a new one, and links to the record that
 * each is about. `PagedList` holds the rows and the loading state and calls the loader given here
 * for each page. The first load begins with the page itself; after that, a `discussion:changed`
 * event reloads the list, and so does coming back to it after a failure.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { HidesTopBandDirective } from '../../../components/hides-top-band.directive';
import { beginWithTab } from '../../../components/long-list/filtered-list';
import { ListRowDirective } from '../../../components/long-list/list-row.directive';
import { LongListComponent } from '../../../components/long-list/long-list.component';
import { PagedList } from '../../../components/long-list/paged-list';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { ScrollToTopDirective } from '../../../components/scroll-to-top/scroll-to-top.directive';
import { DiscussionRelatedObjectType } from '../../../models/discussion-related-object-type';
import { TabOption } from '../../../models/tab-option';
import { injectEvents } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import type { Discussion } from '../discussion';
import { DISCUSSIONS_PER_PAGE, DiscussionRequests } from '../discussion-requests';

/** All discussions with the distributor, the last changed first. */
@Component({
  selector: 'page-discussion-list',
  imports: [
    DatePipe,
    HeaderNavComponent,
    HidesTopBandDirective,
    IonContent,
    IonFooter,
    IonIcon,
    ListRowDirective,
    LongListComponent,
    PageButtonComponent,
    PageHeaderComponent,
    ScrollToTopDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './discussion-list.page.html',
  styleUrl: './discussion-list.page.scss',
})
export class DiscussionListPage {
  private readonly events = injectEvents();
  private readonly requests = inject(DiscussionRequests);
  private readonly stack = injectPageStack();

  protected readonly permissions = inject(GeneralDataService).getPermissions();
  /**
   * The loader answers for a single page, and the last argument tells the list to know a
   * discussion by its id.
   */
  protected readonly discussions = new PagedList(
    async ({ page }) => {
      const rows = await this.requests.getDiscussions(page);
      // A page that is not full ends the list. Were the page size 20, 13 rows would be the end,
      // but exactly 20 would not: a total of 40 takes a third, empty page to find out.
      return { rows, isLast: rows.length < DISCUSSIONS_PER_PAGE };
    },
    undefined,
    (discussion: Discussion) => discussion.id,
  );

  constructor() {
    // One start function for both uses below: the tab helper receives it, and the constructor
    // calls it.
    const begin = () => this.discussions.start();
    beginWithTab(TabOption.Discussions, { isLoading: this.discussions.isLoading, begin });
    // Registered before the first load begins, so a change reported during that load is not
    // missed. The event's content is not looked at; whichever discussion changed, the list is
    // reloaded.
    this.events.on('discussion:changed', () => void this.discussions.reload());
    void begin();
  }

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Discussion List');
    // Only a failed list is loaded again on entry. One that loaded well stays as it is when the
    // user returns from a discussion.
    if (this.discussions.state() === 'failed') void this.discussions.reload();
  }

  protected viewDiscussionDetail(discussion: Discussion): void {
    // Passes the whole row, from which the detail page takes the id for its thread and the name
    // for its form.
    void this.stack.open('DiscussionDetailPage', { discussion });
  }

  protected startNewDiscussion(): void {
    // With no `discussion` passed, the detail page starts by asking for a name.
    void this.stack.open('DiscussionDetailPage', { new: true });
  }

  /** A function that opens the record that the discussion is about, if there is one that can be opened. */
  protected linkOf({ relatedObjectId: id, relatedObjectType: type }: Discussion): (() => unknown) | undefined {
    // Without an id there is nothing to open, whatever the type says.
    if (!id) return undefined;
    const { stack } = this;
    // Each case returns a function instead of opening the page at once, so the result also tells
    // whether there is a link at all.
    switch (type) {
      case DiscussionRelatedObjectType.TYPE_JOB:
        return () => stack.open('JobDetailPage', { jobId: id });
      case DiscussionRelatedObjectType.TYPE_QUOTE:
        return () => stack.open('QuoteDetailsPage', { salesQuoteId: id });
      case DiscussionRelatedObjectType.TYPE_SALES_ORDER:
        // This page and the one for web orders take an order object rather than an id, so the id
        // is wrapped in one that holds nothing else.
        return () => stack.open('SalesOrderDetailPage', { order: { id } });
      case DiscussionRelatedObjectType.TYPE_WEB_ORDER:
        return () => stack.open('WebOrderDetailPage', { order: { id } });
      default:
        // A missing type or one not listed above gives no link, the same result as a missing id.
        return undefined;
    }
  }
}
