import { DestroyRef, Directive, ElementRef, inject, input } from '@angular/core';

/** Several taps on plus or minus are one change. */
const PAUSE = 600;
/** The tap that leaves a field comes this soon after the field has lost the focus. */
const LONGEST_TAP = 300;

/** What the user went on to: a tap that waits for the saving, or another field, where typing must go on undisturbed. */
export type NextStep = 'tap' | 'field' | undefined;

/**
 * For a field whose content is saved when it is left, without a button of its own, such as a quantity in a list. The
 * tap that leaves it does what it says once the content is saved; where that is refused, it does nothing.
 *
 *     <number-selector [saveOnLeaving]="saveQuantity" … />
 */
@Directive({
  selector: '[saveOnLeaving]',
  host: { '(input)': 'changed()', '(click)': 'tapped($event)', '(focusout)': 'left($event)' },
})
export class SaveOnLeavingDirective {
  /** Saves what is new, if anything is. False when that failed or was refused; the user has been told why then. */
  readonly saveOnLeaving = input.required<(next: NextStep) => Promise<boolean>>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.rest());
  }

  protected changed(): void {
    window.addEventListener('click', this.caught, true);
    this.saveAfter(PAUSE);
  }

  /** Plus and minus change the content, too; a tap into the field does not. */
  protected tapped({ target }: Event): void {
    if (!isField(target)) this.changed();
  }

  protected left(event: FocusEvent): void {
    if (this.timer === undefined) return;
    const next = event.relatedTarget as Element | null;
    if (this.element.contains(next)) this.saveAfter(PAUSE);
    else if (isField(next)) void this.save('field');
    else this.saveAfter(LONGEST_TAP);
  }

  private saveAfter(pause: number): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      const { activeElement } = document;
      const isTyping = isField(activeElement) && this.element.contains(activeElement);
      if (!isTyping) void this.save(undefined);
    }, pause);
  }

  private async save(next: NextStep): Promise<boolean> {
    this.rest();
    return this.saveOnLeaving()(next);
  }

  private rest(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    window.removeEventListener('click', this.caught, true);
  }

  /** A tap elsewhere, while there is something to save. */
  private readonly caught = async (event: MouseEvent): Promise<void> => {
    const path = event.composedPath();
    if (!event.isTrusted || path.includes(this.element)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    const target = path.find((each) => each instanceof HTMLElement);
    if (await this.save('tap')) target?.click();
  };
}

function isField(target: EventTarget | null): target is HTMLElement {
  return target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
}
