import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, TemplateRef, input } from '@angular/core';
import type { RowContext } from './list-row.directive';

/** A group of rows that Angular checks by itself, so that adding rows to a long list stays fast. */
@Component({
  selector: 'row-group',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (row of rows(); track row) {
      <ng-container *ngTemplateOutlet="template(); context: { $implicit: row }" />
    }
  `,
})
export class RowGroupComponent<Row> {
  readonly rows = input.required<Row[]>();
  readonly template = input.required<TemplateRef<RowContext<Row>>>();
}
