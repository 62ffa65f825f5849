import { readDate } from './day';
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
    date: (field: string) => readDate(value<string>(field)),
  };
}
