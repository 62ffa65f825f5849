/*
 * Shows a branch's address as block lines: the first address line, the second only if there is
 * one, then city, state and zip joined into a single line.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { ProfitCenterContact } from './profit-center-contact';

/** The branch's address, as on a letter. */
@Component({
  selector: 'branch-address',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let branch = contact();
    <span>{{ branch.activePCAddress1 }}</span>
    @if (branch.activePCAddress2) {
      <span>{{ branch.activePCAddress2 }}</span>
    }
    <span>{{ town() }}</span>
  `,
  styles: 'span { display: block; overflow-wrap: anywhere; }',
})
export class BranchAddressComponent {
  readonly contact = input.required<ProfitCenterContact>();
  protected readonly town = computed(() => {
    const { activePCCity: city, activePCState: state, activePCZip: zip } = this.contact();
    // Missing parts drop out along with their separators: 'Bellhaven', 'OH', '43004' gives
    // "Bellhaven, OH 43004", and without a state "Bellhaven 43004".
    return [[city, state].filter(Boolean).join(', '), zip].filter(Boolean).join(' ');
  });
}
