/*
 * Takes a discount code, looks it up among the discounts handed in, and tells the parent which one
 * to apply or that the applied one should go. It changes no cart itself: the field locks and the
 * button turns to Remove once the parent passes the discount back. Typing and submitting share one
 * check, which also sets the error; typing runs it after a pause, submitting at once.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular';
import { CodeInputDirective } from '../../../components/code-input.directive';
import type { Discount } from '../../../models/cart';
import { matchingDiscount } from '../cart-rules';

/** Lets the user finish typing before a code is called wrong. */
const TYPING_PAUSE = 100;

@Component({
  selector: 'discount-code',
  imports: [CodeInputDirective, IonButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <label for="discount-code">Discount Code</label>
    <form (submit)="submit($event)">
      <input
        code
        #field
        id="discount-code"
        class="field-box"
        enterkeyhint="done"
        [attr.aria-invalid]="discountError()"
        [disabled]="!!applied()"
        [value]="code()"
        (input)="type(field.value)"
        (blur)="isTouched = true"
      />
      <ion-button type="submit" fill="outline">{{ applied() ? 'Remove' : 'Apply' }}</ion-button>
    </form>
    @if (discountError()) {
      <p #problem role="alert">Discount code not valid</p>
    }
  `,
  styleUrl: './discount-code.component.scss',
})
export class DiscountCodeComponent {
  readonly discounts = input.required<readonly Discount[]>();
  readonly applied = input<Discount>();
  readonly apply = output<Discount>();
  readonly remove = output<void>();

  private readonly injector = inject(Injector);
  private readonly problem = viewChild<ElementRef<HTMLElement>>('problem');
  /**
   * Compared as text, so a new discount object with the same code does not reset what is being
   * typed.
   */
  private readonly appliedCode = computed(() => this.applied()?.Discount_Code__c ?? '');
  /** What was typed stays until a discount is applied or removed. */
  protected readonly code = linkedSignal(() => this.appliedCode());
  protected readonly discountError = signal(false);
  /**
   * Set when the field loses focus and cleared on removal. While it is false, typing alone
   * triggers no check.
   */
  protected isTouched = false;
  private checking?: ReturnType<typeof setTimeout>;

  protected type(code: string): void {
    this.code.set(code);
    clearTimeout(this.checking);
    this.checking = setTimeout(() => this.isTouched && this.check(), TYPING_PAUSE);
  }

  protected submit(event: Event): void {
    event.preventDefault();
    clearTimeout(this.checking);
    if (this.applied()) {
      this.isTouched = false;
      this.remove.emit();
      return;
    }
    const discount = this.check();
    if (discount) this.apply.emit(discount);
  }

  private check(): Discount | undefined {
    const discount = matchingDiscount(this.discounts(), this.code());
    this.discountError.set(!discount);
    // The field stands at the end of the page, and what is wrong with it below that.
    const show = () => this.problem()?.nativeElement.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
    // The message is rendered only after the error signal is set, so on a first error there is
    // nothing to scroll to before the next render. The injector is passed because this runs from
    // events and timers, outside an injection context.
    if (!discount) afterNextRender(show, { injector: this.injector });
    return discount;
  }
}
