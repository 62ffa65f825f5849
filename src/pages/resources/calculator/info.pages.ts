import { ChangeDetectionStrategy, Component } from '@angular/core';
import { InfoDialogComponent } from '../../../components/info-dialog/info-dialog.component';

/** Where the ampacity calculator's values come from. */
@Component({
  selector: 'page-ampacity-info',
  imports: [InfoDialogComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <info-dialog heading="Ampacity Information">
      <p>As Excerpted from the 2017 National Electrical Code</p>
      <h2>Raceway, Cable, Earth Conductors</h2>
      <p>
        Allowable ampacities of insulated copper conductors rated up to and including 2000 volts, 60&nbsp;°C through
        90&nbsp;°C (140&nbsp;°F through 194&nbsp;°F), with not more than three current-carrying conductors in raceway,
        cable or earth (directly buried), based on an ambient temperature of 30&nbsp;°C (86&nbsp;°F).
      </p>
      <h2>Free Air Conductors</h2>
      <p>
        Allowable ampacities of single insulated copper conductors rated up to and including 2000 volts in free air,
        based on an ambient temperature of 30&nbsp;°C (86&nbsp;°F).
      </p>
    </info-dialog>
  `,
})
export class AmpacityInfoPage {}

/** Where the conduit fill calculator's values come from. */
@Component({
  selector: 'page-conduit-info',
  imports: [InfoDialogComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <info-dialog heading="Conduit Information">
      <ul>
        <li>Above information referenced from tables C1, C4, and C8 of the 1996 NEC.</li>
        <li>
          For information on the following types of conduit, see these tables in appendix C of the 1996 NEC.
          <ol>
            <li>Rigid PVC Conduit, Schedule 80 Table C9</li>
            <li>Rigid PVC Conduit, Schedule 40 Table C10</li>
            <li>Flexible Metallic Conduit Table C3</li>
            <li>Liquidlight Flexible Metallic Conduit Table C7</li>
            <li>Liquidlight Flexible Nonmetallic Conduit (Type FNMCB) Table C5</li>
          </ol>
        </li>
      </ul>
    </info-dialog>
  `,
})
export class ConduitInfoPage {}
