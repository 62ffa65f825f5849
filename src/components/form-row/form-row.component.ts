import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  booleanAttribute,
  computed,
  contentChild,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { NgControl } from '@angular/forms';
import { problemOf } from '../checked-form/problems';

let drawn = 0;

/**
 * One field of a form with its label and, below it, what is wrong with it: the text that the control's validator
 * gives (see `withText`), or `error`. The field is the content; what is marked `beside` stands after it.
 */
@Component({
  selector: 'form-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="form-field">
      <!-- eslint-disable-next-line @angular-eslint/template/label-has-associated-control -- the content is one -->
      <label #row>
        <span [class.for-screen-reader]="hideLabel()">{{ label() }}</span>
        <ng-content />
      </label>
      <ng-content select="[beside]" />
    </div>
    @if (problem(); as text) {
      <p class="form-error" role="alert" [id]="errorId">{{ text }}</p>
    }
  `,
  host: { style: 'display: block' },
})
export class FormRowComponent {
  readonly label = input.required<string>();
  readonly error = input<string | false>();
  /** For a field that its surroundings explain: only a screen reader gets the label. */
  readonly hideLabel = input(false, { transform: booleanAttribute });

  protected readonly errorId = `form-row-error-${++drawn}`;
  private readonly row = viewChild.required<ElementRef<HTMLLabelElement>>('row');
  private readonly field = contentChild(NgControl);
  private readonly found = signal<string | undefined>(undefined);
  protected readonly problem = computed(() => this.error() || this.found());

  constructor() {
    afterRenderEffect((onCleanup) => {
      const control = this.field()?.control;
      const changes = control?.events.subscribe(() => this.found.set(problemOf(control)));
      onCleanup(() => changes?.unsubscribe());
    });
    // Lets a screen reader read the error with the field, which the page provides.
    afterRenderEffect(() => {
      const isWrong = !!this.problem();
      const field = this.row().nativeElement.control;
      field?.setAttribute('aria-invalid', String(isWrong));
      if (isWrong) field?.setAttribute('aria-describedby', this.errorId);
      else field?.removeAttribute('aria-describedby');
    });
  }
}
