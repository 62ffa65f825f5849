import { Injectable, inject } from '@angular/core';
import { logFault } from '../../services/backend-error';
import { LATEST_ARRIVAL, canLookLater, settlingTime } from '../../services/organisation/changes';
import { GeneralDataService } from '../../services/organisation/general-data.service';
import { tracesOf } from './tool-outcome';
import type { Trace } from './tool-outcome';
import { ToolRegister } from './tool-register';
import { isOrder } from './work-records';
import type { VmiWork } from './work-records';
import { WorkRequests, wasTurnedAway } from './work-requests';
import type { WorkOutcome } from './work-states';

/** Finds out what the organisation would have said. */
@Injectable({ providedIn: 'root' })
export class LostAnswers {
  private readonly generalData = inject(GeneralDataService);
  private readonly register = inject(ToolRegister);
  private readonly requests = inject(WorkRequests);

  /**
   * What became of work whose answer was lost. Of an order nobody can tell, but when the user looks for it, it must not
   * be on its way any more. Tools show whether it was this transaction that moved them.
   */
  async findOut(work: VmiWork): Promise<WorkOutcome> {
    const lostAt = performance.now();
    if (isOrder(work)) {
      await new Promise((arrived) => setTimeout(arrived, LATEST_ARRIVAL));
      return { is: 'unknown' };
    }
    const { FirstName, LastName } = this.generalData.getUser();
    for (;;) {
      await settlingTime();
      if (!this.requests.isReadyFor(work)) return { is: 'waits', isInDoubt: true };
      const isCertain = performance.now() >= lostAt + LATEST_ARRIVAL;
      let traces: Trace[] | undefined;
      try {
        traces = await tracesOf(this.register, work, `${FirstName ?? ''} ${LastName ?? ''}`);
      } catch (error) {
        logFault(error);
        // Who is refused even the last look never finds out, and all later work would wait for it.
        const canTellLater = canLookLater(error) || wasTurnedAway(error);
        if (isCertain && !canTellLater && this.requests.isReadyFor(work)) return { is: 'unknown' };
      }
      // What another user's login sees tells nothing.
      if (!traces || !this.requests.isReadyFor(work)) {
        if (isCertain) return { is: 'waits', isInDoubt: true };
        continue;
      }
      if (traces.every((trace) => trace === 'moved')) return { is: 'sent', refused: [] };
      // It may still arrive, or have done so between two look-ups; a colleague may have moved some of the tools.
      if (!isCertain) continue;
      if (traces.includes('unclear')) return { is: 'unknown' };
      const refused = work.tools
        .map((tool, at) => ({ tool, trace: traces[at] }))
        .filter(({ trace }) => trace !== 'moved')
        .map(({ tool, trace }) => (typeof trace === 'object' ? { ...tool, ...trace } : tool));
      if (refused.length < work.tools.length) return { is: 'sent', refused };
      const isUntouched = traces.every((trace) => trace === 'untouched');
      return isUntouched ? { is: 'waits' } : { is: 'refused', refused };
    }
  }
}
