import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';

/** A few short choices side by side, one of which is pressed. */
@Component({
  selector: 'choice-buttons',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div role="group" [attr.aria-label]="label()">
      @for (choice of choices(); track choice) {
        <button
          type="button"
          [class.invalid]="error()"
          [attr.aria-pressed]="choice === value()"
          (click)="value.set(choice)"
        >
          {{ choice }}
        </button>
      }
    </div>
    @if (error(); as text) {
      <p class="form-error" role="alert">{{ text }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    button {
      flex: 1 1 auto;
      min-width: 48px;
      min-height: 48px;
      padding: 0 6px;
      border: 1px solid var(--zuv-theme);
      border-radius: 8px;
      outline-offset: 2px;
      background: #fff;
      color: var(--zuv-theme);
      font-weight: 600;
    }
    button[aria-pressed='true'] {
      background: var(--zuv-theme);
      color: #fff;
    }
    p {
      padding-inline: 0;
    }
  `,
})
export class ChoiceButtonsComponent {
  /** What is chosen, for screen readers. */
  readonly label = input.required<string>();
  readonly choices = input.required<readonly string[]>();
  readonly value = model<string | null>();
  readonly error = input<string | false>();
}
