/*
 * Paints a circle purely through host bindings: the colour code of the wire sets the background,
 * its lightness and the `empty` flag set the border.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { isLightColor } from '../../models/color';
import type { StoredWire } from '../builder/reel-records';
import { colorCodeOf } from './wire-color';

/** A wire as a dot in its colour; a place without a wire is a dashed circle. */
@Component({
  selector: 'wire-dot',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '',
  styles: `
    :host {
      display: inline-block;
      flex: none;
      width: 24px;
      height: 24px;
      border: 1px solid transparent;
      border-radius: 50%;
    }
    :host(.light) {
      border-color: var(--zuv-field-line);
    }
    :host(.empty) {
      border: 1px dashed var(--zuv-field-line);
    }
  `,
  host: {
    '[style.background]': "code() ? '#' + code() : 'transparent'",
    '[class.light]': 'isLight()',
    '[class.empty]': 'wire().empty',
  },
})
export class WireDotComponent {
  readonly wire = input.required<Pick<StoredWire, 'formData' | 'empty'>>();

  /**
   * Empty for a place without a wire and for a wire without a colour; the host then uses
   * `transparent`, since a bare '#' is no colour.
   */
  protected readonly code = computed(() => colorCodeOf(this.wire()));
  protected readonly isLight = computed(() => isLightColor(this.code()));
}
