import { JsonUtil } from './json-util';
import { StringUtil } from './string-util';

/** What a checkout form holds beside the fields that an account defines for itself. */
const standardFields = new Set(['jobNumber', 'poNumber', 'employeeNumber', 'notes', 'saveSettings']);

export type CustomFields = Record<string, unknown>;

/** The account's own fields of a form value, as a deep copy. */
export function cleanCustomFieldsObject(formValue?: CustomFields | null): CustomFields {
  const fields = Object.entries(JsonUtil.jsonCopy(formValue) ?? {}).filter(([name]) => !standardFields.has(name));
  return Object.fromEntries(fields);
}

/** As the backend stores them: a JSON list with one record for each filled field, or null without any field. */
export function serializeCustomFields(formValue?: CustomFields | null): string | null {
  const fields = Object.entries(cleanCustomFieldsObject(formValue));
  return fields.length
    ? JSON.stringify(fields.filter(([, value]) => value).map(([name, value]) => ({ [name]: value })))
    : null;
}

export function restoreCustomFields(text?: string | null): CustomFields {
  return StringUtil.isNotBlank(text) ? Object.assign({}, ...[JSON.parse(text)].flat()) : {};
}
