/*
 * Shows a select for each attribute of a builder category, the required ones first and marked with
 * a star. The choices are not kept here but in the OpenBuilder passed in, so they outlast the
 * panel. A change goes through choose into the builder, and the panel closes itself when no
 * required choice is missing. The close button leaves at any time, with what was chosen so far.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { FormRowComponent } from '../../../components/form-row/form-row.component';
import { injectPageStack } from '../../../services/navigation/page-stack';
import type { BuilderAttribute, BuilderCategory } from '../builder-records';
import type { OpenBuilder } from '../open-builder';
import { missingChoices, requiredFirst } from '../product-match';

/** The choices of a category in a narrow panel, which closes once all that is required is chosen. */
@Component({
  selector: 'page-filter-popover',
  imports: [FormRowComponent, IonContent, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-content>
      <h1 class="for-screen-reader">Filter</h1>
      <button type="button" class="link" (click)="stack.close()">
        <ion-icon name="zuv-close" aria-hidden="true" /> CLOSE FILTER
      </button>
      @for (attribute of attributes(); track attribute.Name) {
        @let chosen = choices()[attribute.Name];
        <form-row [label]="attribute.Name + (attribute.Required ? ' *' : '')">
          <select
            #select
            [class.empty]="!chosen"
            [attr.aria-invalid]="attribute.Required && !chosen"
            (change)="choose(attribute, select.value)"
          >
            <option value="" disabled hidden [selected]="!chosen">Select a {{ attribute.Name }}</option>
            @for (value of attribute.Values; track value) {
              <option [value]="value" [selected]="chosen === value">{{ value }}</option>
            }
          </select>
        </form-row>
      }
    </ion-content>
  `,
})
export class FilterPopoverPage {
  readonly builder = input.required<OpenBuilder>();
  readonly category = input.required<BuilderCategory>();

  protected readonly stack = injectPageStack();
  /**
   * Follows the builder only as far as choicesIn reads signals; the selects and the check in
   * choose both rely on that.
   */
  protected readonly choices = computed(() => this.builder().choicesIn(this.category()));
  protected readonly attributes = computed(() => requiredFirst(this.category()));

  /**
   * The placeholder option is disabled, so the user can only send one of the attribute's own
   * values.
   */
  protected choose({ Name }: BuilderAttribute, value: string): void {
    this.builder().choose(this.category(), Name, value);
    // Must come after the builder has taken the value, or the last required choice would still
    // count as missing. It runs on every change, so altering a choice in a complete category
    // closes the panel too.
    if (!missingChoices(this.category(), this.choices()).length) void this.stack.close();
  }
}
