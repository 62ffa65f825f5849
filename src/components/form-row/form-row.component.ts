import { ChangeDetectionStrategy, Component, booleanAttribute, input } from '@angular/core';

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
      <label>
        <span>{{ label() }}</span>
        <ng-content />
      </label>
      <ng-content select="[beside]" />
    </div>
    @if (error(); as text) {
      <p class="form-error" role="alert">{{ text }}</p>
    }
  `,
  host: { style: 'display: block' },
})
export class FormRowComponent {
  readonly label = input.required<string>();
  readonly error = input<string | false>();
  /** Puts the label over a field that needs the whole width. */
  readonly above = input(false, { transform: booleanAttribute });
}
