/**
 * The values of the fields that an account asks for besides, by their names, as the organisation stores them: a JSON
 * list with one record for each filled field, or null without any field.
 */
export function serializeCustomFields(values: Record<string, string>): string | null {
  const fields = Object.entries(values);
  return fields.length
    ? JSON.stringify(fields.filter(([, value]) => value).map(([name, value]) => ({ [name]: value })))
    : null;
}
