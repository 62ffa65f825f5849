import { ChangeDetectionStrategy, Component } from '@angular/core';
import { InfoDialogComponent } from '../../../components/info-dialog/info-dialog.component';

/** Where a card's security code stands. Open it with `openModal` and `infoDialogLook`. */
@Component({
  selector: 'page-cvv-info',
  imports: [InfoDialogComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <info-dialog heading="Security Code">
      <h2>Visa, MasterCard &amp; Discover</h2>
      <div class="kind">
        <svg viewBox="0 0 120 76" role="img" aria-label="The back of a card">
          <rect class="card" x="1" y="1" width="118" height="74" rx="7" />
          <path class="stripe" d="M1 12h118v14H1z" />
          <path class="paper" d="M10 36h70v14H10z" />
          <path class="signature" d="M16 45c6-9 8 4 14-2s7 3 13-1 6 2 10 0" />
          <text x="94" y="47">123</text>
          <ellipse class="here" cx="94" cy="43" rx="16" ry="11" />
        </svg>
        <p>3-digit number located to the right of the signature strip on the back of the card.</p>
      </div>
      <h2>American Express</h2>
      <div class="kind">
        <svg viewBox="0 0 120 76" role="img" aria-label="The front of a card">
          <rect class="card" x="1" y="1" width="118" height="74" rx="7" />
          <rect class="chip" x="12" y="22" width="18" height="14" rx="3" />
          <path class="signature" d="M12 52h20m6 0h32m6 0h26M12 63h40" />
          <text x="94" y="33">1234</text>
          <ellipse class="here" cx="94" cy="29" rx="19" ry="11" />
        </svg>
        <p>4-digit number located either to the left or right side on the front of the card.</p>
      </div>
    </info-dialog>
  `,
  styles: `
    .kind {
      display: flex;
      align-items: center;
      gap: 16px;
    }
    svg {
      flex: none;
      width: 120px;
    }
    .card {
      fill: #e6ecf2;
      stroke: #9aa8b5;
    }
    .stripe {
      fill: #33404c;
    }
    .paper {
      fill: #fff;
    }
    .chip {
      fill: #d9b04a;
    }
    .signature {
      fill: none;
      stroke: #7c8996;
      stroke-width: 2;
    }
    .here {
      fill: none;
      stroke: var(--zuv-error);
      stroke-width: 2.5;
    }
    text {
      fill: #1d2630;
      font-size: 11px;
      font-weight: 700;
      text-anchor: middle;
    }
  `,
})
export class CvvInfoPage {}
