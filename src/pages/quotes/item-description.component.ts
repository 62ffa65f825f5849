import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/** An item by its name and numbers, at the top of its page. What stands inside follows below. */
@Component({
  selector: 'item-description',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (description()) {
      <h2 [innerHTML]="description()"></h2>
    } @else {
      <h2>{{ name() }}</h2>
    }
    <p>{{ item().manufacturerCode }} {{ item().catalogNumber }}</p>
    <p>Catalog #: {{ item().catalogNumber }}</p>
    @if (showsPartNumber()) {
      <p>Customer Part #: {{ item().customerPartNumber }}</p>
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
      padding: 16px;
      overflow-wrap: anywhere;
    }
    h2 {
      margin: 0 0 6px;
      font-size: 18px;
      font-weight: 700;
      line-height: 1.35;
    }
    p {
      margin: 2px 0 0;
      color: var(--zuv-muted);
      font-size: 15px;
    }
  `,
})
export class ItemDescriptionComponent {
  readonly name = input<string>();
  /** In place of the name; may hold markup. */
  readonly description = input<string>();
  readonly item = input.required<{ manufacturerCode?: string; catalogNumber?: string; customerPartNumber?: string }>();
  readonly showsPartNumber = input.required<boolean>();
}
