import { FormControl } from '@angular/forms';
import { addDays, formatISO } from 'date-fns';
import { NotBeforeTodayValidator } from './checks';

const day = (offset: number) => formatISO(addDays(new Date(), offset), { representation: 'date' });

it.each([
  ['', 'date is blank'],
  [null, 'date is blank'],
  [day(-1), 'selected date is before today'],
  [day(0), undefined],
  [day(1), undefined],
  [new Date(), undefined],
])('a date of %s: %s', (value, error) => {
  expect(NotBeforeTodayValidator.isValid(new FormControl(value))).toEqual(error ? { [error]: true } : null);
});
