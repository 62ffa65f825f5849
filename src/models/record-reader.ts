import { readDate } from './day';
import type { SObject } from './general-data';

/** The fields of a record that names them; of one as it came, or of a related one, any. */
type Field<Source> = unknown extends Source ? string : Extract<keyof NonNullable<Source>, string>;

/**
 * Reads a record field by field where a reply comes in, so that the rest of the code knows what it holds:
 * `const { text, number } = read(record)`, then `{ price: number('Price__c') }`. A field without a value gives nothing.
 */
export function read<Source>(record: Source) {
  const value = <T>(field: Field<Source>) =>
    ((record as SObject | null | undefined)?.[field] ?? undefined) as T | undefined;
  return {
    text: (field: Field<Source>) => value<string>(field),
    number: (field: Field<Source>) => value<number>(field),
    flag: (field: Field<Source>) => value<boolean>(field) === true,
    /** Records that belong to it. */
    children: (field: Field<Source>) => value<{ records?: SObject[] }>(field)?.records ?? [],
    date: (field: Field<Source>) => readDate(value<string>(field)),
  };
}
