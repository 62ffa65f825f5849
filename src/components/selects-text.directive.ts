import { Directive, ElementRef, inject } from '@angular/core';

/** For a field such as a quantity: the next key replaces all of it, and nobody has to delete it first. */
@Directive({
  selector: 'input[selectsText]',
  host: { '(focus)': 'focused()', '(click)': 'tapped()', '(input)': 'isNew = false', '(blur)': 'isNew = false' },
})
export class SelectsTextDirective {
  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  /** Nothing was done in the field since it was entered. */
  protected isNew = false;

  protected focused(): void {
    this.isNew = true;
    this.field.select();
  }

  /** Safari puts the cursor under the finger once the tap has ended that led into the field. */
  protected tapped(): void {
    if (!this.isNew) return;
    setTimeout(() => {
      if (this.isNew) this.field.select();
      this.isNew = false;
    });
  }
}
