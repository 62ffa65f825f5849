/*
 * Shows a menu with one button for each report in toolReports and opens the catalog choice for the
 * report that is pressed. The buttons come straight from the keys of that object, so a report
 * added there appears here without further work. From the next page on, the key travels along as
 * the report type.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { MenuComponent } from '../../../components/menu/menu.component';
import { PageHeaderComponent } from '../../../components/page-header/page-header.component';
import type { AccountSummary } from '../../../models/account-summary';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { toolReports } from '../tool-report';
import type { ToolReportType } from '../tool-report';

/** The reports on an account's tools. */
@Component({
  selector: 'page-vmi-tool-manager-reports-landing',
  imports: [HeaderNavComponent, IonContent, MenuComponent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <header-nav />
    <ion-content>
      <page-header headerText="Reports" subheaderText="Tool Manager" />
      <vmi-menu [buttons]="buttons" />
    </ion-content>
  `,
})
export class VmiToolManagerReportsLandingPage {
  readonly account = input.required<AccountSummary>();

  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();

  /**
   * Object.keys returns plain strings, hence the cast back to the report types. The order of the
   * entries in toolReports is the order of the buttons: maintenance, overdue, available.
   */
  protected readonly buttons = (Object.keys(toolReports) as ToolReportType[]).map((type) => ({
    label: toolReports[type].label,
    icon: toolReports[type].icon,
    // The account is read when the button is pressed. A required input has no value yet while the
    // fields are initialised, and reading it there would throw.
    destination: () => this.stack.open('VmiToolsOverdueCatalogsPage', { type, account: this.account() }),
  }));

  ionViewDidEnter(): void {
    this.events.publish('analytics:screenview', 'VMI Tool Manager Reports Landing');
  }
}
