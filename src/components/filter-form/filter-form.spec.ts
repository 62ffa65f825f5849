import { Component, provideZonelessChangeDetection, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonNav } from '@ionic/angular';
import { Theme } from '../../services/device/theme';
import { StackFrame } from '../../services/navigation/page-stack';
import { FormRowComponent } from '../form-row/form-row.component';
import { SortFieldComponent } from '../sort-field/sort-field.component';
import { FilterFormComponent } from './filter-form.component';

@Component({
  imports: [FilterFormComponent, FormRowComponent, ReactiveFormsModule, SortFieldComponent],
  template: `
    <filter-form headerText="Filter Jobs" [formGroup]="form" [currentFilter]="filter()" [trims]="trims()">
      <form-row label="Sort By"><sort-field [fields]="fields" /></form-row>
      <form-row label="Job Name"><input formControlName="name" /></form-row>
      <form-row label="Status"><input formControlName="status" /></form-row>
    </filter-form>
  `,
})
class Host {
  readonly filter = signal({ sortBy: 'Name', sortDir: 'DESC', name: 'Depot', status: null, accountNumber: '7' });
  readonly trims = signal(false);
  readonly fields = [
    ['Created', 'Created Date'],
    ['Name', 'Job Name'],
  ] as const;
  readonly form = new FormGroup({
    sortBy: new FormControl(''),
    sortDir: new FormControl(''),
    name: new FormControl(''),
    status: new FormControl('all'),
  });
}

it.each([
  [false, ' Yard ', ' '],
  [true, 'Yard', null],
])('shows a filter, and answers with what the user makes of it (trimmed: %s)', async (trims, name, status) => {
  const dismiss = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      provideZonelessChangeDetection(),
      { provide: IonNav, useValue: {} },
      { provide: StackFrame, useValue: { dismiss } },
      { provide: Theme, useValue: { lightenStatusBar: () => undefined, resetStatusBarColor: () => undefined } },
    ],
  });
  const fixture = TestBed.createComponent(Host);
  fixture.componentInstance.trims.set(trims);
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  const sort = element.querySelector('select')!;
  const fields = [...element.querySelectorAll('input')];
  expect([sort.value, ...fields.map(({ value }) => value)]).toEqual(['↓ Job Name', 'Depot', 'all']);

  sort.selectedIndex = 0;
  sort.dispatchEvent(new Event('change'));
  for (const [at, text] of [' Yard ', ' '].entries()) {
    fields[at].value = text;
    fields[at].dispatchEvent(new Event('input'));
  }
  element.querySelector('form')!.dispatchEvent(new Event('submit', { cancelable: true }));
  expect(dismiss).toHaveBeenCalledWith({ sortBy: 'Created', sortDir: 'ASC', name, status, accountNumber: '7' });
});
