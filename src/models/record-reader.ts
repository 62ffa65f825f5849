import { isValid, parseISO } from 'date-fns';
import type { SObject } from './general-data';

/**
 * Reads a record field by field where a reply comes in, so that the rest of the code knows what it holds:
 * `const { text, number } = read(record)`, then `{ price: number('Price__c') }`. A field without a value gives nothing.
 */
export function read(record: SObject | null | undefined) {
  const value = <T>(field: string) => (record?.[field] ?? undefined) as T | undefined;
  return {
    text: (field: string) => value<string>(field),
    number: (field: string) => value<number>(field),
    flag: (field: string) => value<boolean>(field) === true,
    /** A day without a time is that day here, not midnight elsewhere. */
    date: (field: string) => toDate(value<string>(field)),
  };
}

function toDate(text: string | undefined): Date | undefined {
  const date = parseISO(text ?? '');
  return isValid(date) ? date : undefined;
}
