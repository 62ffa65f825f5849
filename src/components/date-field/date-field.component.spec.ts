import { Component, provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { DateFieldComponent } from './date-field.component';

@Component({
  imports: [DateFieldComponent, ReactiveFormsModule],
  template: `<date-field format="M/dd/yyyy" max="2026-12-31" [formControl]="date" />`,
})
class Host {
  readonly date = new FormControl('2026-03-05');
}

it('shows a day as that day, and takes none outside its range', async () => {
  TestBed.configureTestingModule({ providers: [provideZonelessChangeDetection()] });
  const fixture = TestBed.createComponent(Host);
  const { date } = fixture.componentInstance;
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  const shown = () => fixture.nativeElement.querySelector('.shown').textContent;
  const pick = async (day: string) => {
    field.value = day;
    field.dispatchEvent(new Event('input'));
    field.dispatchEvent(new Event('blur'));
    await fixture.whenStable();
    return [date.value, field.value, shown()];
  };
  await fixture.whenStable();
  expect(shown()).toBe('3/05/2026');
  expect(await pick('2027-01-01')).toEqual(['2026-03-05', '2026-03-05', '3/05/2026']);
  expect(await pick('2026-12-31')).toEqual(['2026-12-31', '2026-12-31', '12/31/2026']);
  expect(await pick('')).toEqual(['', '', 'MM/DD/YYYY']);
});

it('takes a month where no day is asked for', async () => {
  TestBed.configureTestingModule({ providers: [provideZonelessChangeDetection()] });
  TestBed.overrideTemplate(Host, '<date-field monthOnly max="2026-12-31" [formControl]="date" />');
  const fixture = TestBed.createComponent(Host);
  await fixture.whenStable();
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  expect([field.type, field.value, field.max]).toEqual(['month', '2026-03', '2026-12']);
  const enter = async (month: string) => {
    field.value = month;
    field.dispatchEvent(new Event('input'));
    field.dispatchEvent(new Event('blur'));
    await fixture.whenStable();
    return [fixture.componentInstance.date.value, field.value];
  };
  expect(await enter('2026-11')).toEqual(['2026-11', '2026-11']);
  expect(fixture.nativeElement.querySelector('.shown').textContent).toBe('11/2026');

  field.type = 'text'; // as in a browser that has no picker for months
  expect(await enter('5/2026')).toEqual(['2026-05', '05/2026']);
  expect(await enter('06/2027')).toEqual(['2026-05', '05/2026']);
  expect(await enter('13/2026')).toEqual(['2026-05', '05/2026']);
});
