import { Component, provideZonelessChangeDetection, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonNav } from '@ionic/angular';
import { Messages } from '../../services/messages';
import { PageStack, StackFrame } from '../../services/navigation/page-stack';
import { FormRowComponent } from '../form-row/form-row.component';
import { CheckedFormDirective } from './checked-form.directive';
import { notBlank, withText } from './checks';

let isTaken = false;

@Component({
  imports: [CheckedFormDirective, FormRowComponent, ReactiveFormsModule],
  template: `
    <form [formGroup]="form" (validSubmit)="sent.push(form.value)">
      <form-row label="Name"><input formControlName="name" /></form-row>
      <form-row label="Email"><input formControlName="email" /></form-row>
    </form>
  `,
})
class Host {
  readonly checked = viewChild.required(CheckedFormDirective);
  readonly sent: unknown[] = [];
  readonly form = new FormGroup({
    name: new FormControl(
      'Dana',
      withText(() => (isTaken ? { taken: true } : null), 'Gus is taken.'),
    ),
    email: new FormControl('', [
      withText(notBlank, 'Please enter an email.'),
      withText(Validators.email, 'Please enter a valid email.'),
    ]),
  });
}

it('is sent only when it is right, and says by field what is wrong', async () => {
  Element.prototype.scrollIntoView ??= () => undefined;
  TestBed.configureTestingModule({
    providers: [
      provideZonelessChangeDetection(),
      { provide: Messages, useValue: { confirm: async () => false } },
      { provide: IonNav, useValue: {} },
      { provide: StackFrame, useValue: {} },
    ],
  });
  const guard = vi.spyOn(PageStack.prototype, 'askBeforeLeaving');
  const fixture = TestBed.createComponent(Host);
  document.body.append(fixture.nativeElement);
  const { sent, checked } = fixture.componentInstance;
  const [name, email]: HTMLInputElement[] = fixture.nativeElement.querySelectorAll('input');
  const problems = async () => {
    await fixture.whenStable();
    const shown: Element[] = [...fixture.nativeElement.querySelectorAll('.form-error')];
    return shown.map(({ textContent }) => textContent);
  };
  const type = (field: HTMLInputElement, text: string) => {
    field.value = text;
    field.dispatchEvent(new Event('input'));
    return problems();
  };
  const submit = () => {
    fixture.nativeElement.querySelector('form').dispatchEvent(new Event('submit', { cancelable: true }));
    return problems();
  };

  await problems();
  const isEntered = () => guard.mock.lastCall![0]();
  expect(isEntered()).toBe(false);
  expect(await type(email, 'dana@')).toEqual([]); // still being typed
  expect(isEntered()).toBe(true);
  expect(await type(email, '')).toEqual(['Please enter an email.']);
  expect(isEntered()).toBe(false);
  await type(email, 'dana@');
  expect(await submit()).toEqual(['Please enter a valid email.']);
  expect([sent, document.activeElement, email.getAttribute('aria-invalid')]).toEqual([[], email, 'true']);

  expect(await type(email, 'dana@site.example')).toEqual([]);
  await submit();
  expect(sent).toEqual([{ name: 'Dana', email: 'dana@site.example' }]);

  checked().showProblems({ name: 'This name is taken.' });
  expect([await problems(), document.activeElement]).toEqual([['This name is taken.'], name]);
  expect([await submit(), sent.length]).toEqual([[], 2]); // it may be free by now
  checked().showProblems({ name: 'This name is taken.' });
  expect(await type(name, 'Gus')).toEqual([]);

  isTaken = true; // by now, as a day that was still ahead is past at last
  expect([await submit(), sent.length]).toEqual([['Gus is taken.'], 2]);
});
