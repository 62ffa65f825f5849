import { Directive, TemplateRef, inject, input } from '@angular/core';

export interface RowContext<Row> {
  $implicit: Row;
}

/** Says how a `<long-list>` draws a row: `*listRow="let order of orders.rows()"`. */
@Directive({ selector: '[listRow]' })
export class ListRowDirective<Row> {
  readonly listRowOf = input.required<readonly Row[]>();
  readonly template = inject<TemplateRef<RowContext<Row>>>(TemplateRef);

  /** Gives the row its type in the template. */
  // eslint-disable-next-line @typescript-eslint/no-unused-vars -- the compiler reads the types
  static ngTemplateContextGuard<Row>(_: ListRowDirective<Row>, context: unknown): context is RowContext<Row> {
    return true;
  }
}
