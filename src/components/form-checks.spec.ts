/*
 * Checks the date validator on bare controls and the numeric directive on a real input element.
 * Setting `value` from code fires no events, so the tests dispatch them by hand.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { addDays, formatISO } from 'date-fns';
import { NotBeforeTodayValidator } from './not-before-today-validator';
import { NumericInputDirective } from './numeric-input.directive';

/**
 * A local calendar date such as 2024-03-09, counted from today, so the cases hold on whatever day
 * they run.
 */
const day = (offset: number) => formatISO(addDays(new Date(), offset), { representation: 'date' });

it.each([
  ['', 'date is blank'],
  [null, 'date is blank'],
  [day(-1), 'selected date is before today'],
  [day(0), undefined],
  [day(1), undefined],
  [new Date(), undefined],
])('a date of %s: %s', (value, error) => {
  // The error text is itself the key: a blank date must give { 'date is blank': true }, an
  // accepted one null.
  expect(NotBeforeTodayValidator.isValid(new FormControl(value))).toEqual(error ? { [error]: true } : null);
});

@Component({ imports: [NumericInputDirective], template: '<input cart-quantity />' })
class QuantityField {}

it.each([
  ['5', '123456789012', true],
  ['5', '1234567890123', false],
  ['.', '1', false],
  ['Enter', '1', false],
])('the key %s after %s is taken: %s', (key, value, taken) => {
  const input = TestBed.createComponent(QuantityField).nativeElement.querySelector('input') as HTMLInputElement;
  input.value = value;
  // False once a listener has called preventDefault, which has an effect only because the event is
  // cancelable.
  expect(input.dispatchEvent(new KeyboardEvent('keypress', { key, cancelable: true }))).toBe(taken);
});

it.each([
  ['1.5', '12'],
  ['34', '34'],
])('after pasting %s a field that held 12 holds %s', (pasted, shown) => {
  const input = TestBed.createComponent(QuantityField).nativeElement.querySelector('input') as HTMLInputElement;
  input.value = '12';
  // Sent while the field still holds 12, the last moment at which the old text can be read.
  input.dispatchEvent(new Event('beforeinput'));
  input.value = pasted;
  input.dispatchEvent(new Event('input'));
  expect(input.value).toBe(shown);
});
