/*
 * Shows the parties of a job as a series of accordions, one for each role. A computed value turns
 * the job into blocks of a role and its rows, with partyOf giving them the same layout, and the
 * template draws one accordion for each block. Nothing is requested for the job here: it comes in
 * complete as an input.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { AccordionListComponent } from '../../../components/accordion/accordion-list.component';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import { accordionItems } from '../../../models/accordion-item';
import type { AccordionItem } from '../../../models/accordion-item';
import { injectEvents } from '../../../services/events';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import type { Job, Party } from '../job';

/** Who has to do with a job, from its lender to its bonding company. */
@Component({
  selector: 'page-involved-parties',
  imports: [AccordionListComponent, HeaderNavComponent, IonContent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav [showSearchIcon]="true" />
    <ion-content>
      <page-header
        headerText="Involved Parties"
        [secondaryText]="job().jobNumber ? '(Job ' + job().jobNumber + ')' : ''"
      />
      @for (party of parties(); track party.role) {
        <accordion-list [accordionTitle]="party.role.toUpperCase()" [accordionItems]="party.items" />
      }
    </ion-content>
  `,
})
export class InvolvedPartiesPage {
  readonly job = input.required<Job>();

  private readonly events = injectEvents();
  /**
   * Read once on creation and used as a row label for each party, so a later change of the label
   * does not reach an open page.
   */
  private readonly stateLabel = inject(GeneralDataService).getStateLabel();

  /**
   * The order of this array is the order on the page. Roles must be unique, because the template
   * tracks the blocks by them.
   */
  protected readonly parties = computed(() => {
    const job = this.job();
    return [
      this.partyOf('Lender', job.lender),
      this.partyOf('General Contractor', job.generalContractor),
      this.partyOf('Owner', job.owner),
      this.partyOf('Architect', job.architect),
      this.partyOf('Engineer', job.engineer),
      this.partyOf('Bonding Company', job.bondingCompany, false),
    ];
  });

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'Involved Parties');
  }

  private partyOf(role: string, party: Party, hasContact = true): { role: string; items: AccordionItem[] } {
    // The role doubles as the label of the row with the party's name. Labels are object keys, so a
    // state label equal to another one would take over its row. If hasContact is false, the spread
    // adds nothing, and the Contact entry is left out instead of being passed empty.
    const items = accordionItems({
      [role]: party.name,
      Address: party.address,
      City: party.city,
      [this.stateLabel]: party.state,
      Zip: party.zip,
      'Phone / Email': party.phoneEmail,
      ...(hasContact && { Contact: party.contact }),
    });
    return { role, items };
  }
}
