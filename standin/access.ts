import { readFileSync } from 'node:fs';
import { Refusal } from './errors';

type Fields = Map<string, Set<string>>;

const SYSTEM_FIELDS = ['id', 'createddate', 'lastmodifieddate', 'createdbyid', 'lastmodifiedbyid'];
const readable: Fields = new Map();
const writable: Fields = new Map();

// An administrator gives users access to what this page lists: it is whole as long as the app gets no more here.
const page = readFileSync(new URL('../docs/organisation.md', import.meta.url), 'utf8');
for (const [, object, read, changed = ''] of page.matchAll(/^- `(\w+)`: ([^;\n]+)(?:; changes (.+))?$/gm)) {
  readable.set(object, fieldsIn(read));
  writable.set(object, fieldsIn(changed));
}

function fieldsIn(text: string): Set<string> {
  return new Set([...text.matchAll(/`(\w+)`/g)].map(([, name]) => name.toLowerCase()));
}

export const checkRead = (object: string, field: string) =>
  SYSTEM_FIELDS.includes(field.toLowerCase()) || check(readable, object, field);
export const checkChange = (object: string, field: string) => check(writable, object, field);

function check(fields: Fields, object: string, field: string): void {
  if (fields.get(object)?.has(field.toLowerCase())) return;
  const message = `No such column '${field}' on entity '${object}': docs/organisation.md doesn't list it.`;
  throw new Refusal(400, 'INVALID_FIELD', message);
}
