import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  booleanAttribute,
  input,
  viewChild,
} from '@angular/core';

let drawn = 0;

/**
 * One field of a form with its label and, below it, what is wrong with it. The field is the content; what is
 * marked `beside` stands after it.
 */
@Component({
  selector: 'form-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="form-field" [class.above]="above()" [class.invalid]="error()">
      <!-- eslint-disable-next-line @angular-eslint/template/label-has-associated-control -- the content is one -->
      <label #row>
        <span [class.for-screen-reader]="hideLabel()">{{ label() }}</span>
        <ng-content />
      </label>
      <ng-content select="[beside]" />
    </div>
    @if (error(); as text) {
      <p class="form-error" role="alert" [id]="errorId">{{ text }}</p>
    }
  `,
  host: { style: 'display: block' },
})
export class FormRowComponent {
  readonly label = input.required<string>();
  readonly error = input<string | false>();
  /** Puts the label over a field that needs the whole width. */
  readonly above = input(false, { transform: booleanAttribute });
  /** For a field that its surroundings explain: only a screen reader gets the label. */
  readonly hideLabel = input(false, { transform: booleanAttribute });

  protected readonly errorId = `form-row-error-${++drawn}`;
  private readonly row = viewChild.required<ElementRef<HTMLLabelElement>>('row');

  constructor() {
    // Lets a screen reader read the error with the field, which the page provides.
    afterRenderEffect(() => {
      const isWrong = !!this.error();
      const field = this.row().nativeElement.control;
      field?.setAttribute('aria-invalid', String(isWrong));
      if (isWrong) field?.setAttribute('aria-describedby', this.errorId);
      else field?.removeAttribute('aria-describedby');
    });
  }
}
