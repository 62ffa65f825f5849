/*
 * Serves stored records in the style of the Salesforce REST API: paged queries, object
 * descriptions, single records to read, change or delete, and attachment bodies. Single-record
 * requests first resolve the object's name and find the row, and changes must then pass a check of
 * the user's rights to it. Changing or deleting a cart line also brings its cart's totals up to
 * date. The rest of a long query result waits in memory under a locator until the client asks for
 * it. One route outside the API serves files to browsers by their session cookie.
 */
import type { FastifyInstance } from 'fastify';
import { checkChange, checkRead } from '../access';
import { sessionCookie } from '../auth';
import { changeQuantity, recount } from '../carts';
import { belongs } from '../checks';
import { Refusal } from '../errors';
import { loginPage } from '../login-page';
import type { Org } from '../org';
import { runSoql, type QueryResult } from '../soql';
import type { AnyRow, Row } from '../store';
import { serveFile } from '../uploads';

type Result = Pick<QueryResult, 'records' | 'totalSize'>;

/**
 * Applies to queries that match no entry of partSizes.
 */
const PAGE_SIZE = 2000;
/** Queries that hold one of these texts are answered in parts of that many records. */
export const partSizes = new Map<string, number>();
/**
 * Fields that a patch is refused for. They are compared with the store's spelling of a name, not
 * the client's.
 */
const SYSTEM_FIELDS = ['Id', 'CreatedDate', 'LastModifiedDate', 'CreatedById', 'LastModifiedById'];

/** Queries and single records, at any version of the API. */
export default function (app: FastifyInstance, org: Org): void {
  // What is left of each long result, by locator. The page size is kept with it so that later
  // pages are cut like the first.
  const unread = new Map<string, Result & { size: number }>();
  let results = 0;

  // Cuts off one page and puts the rest aside under a new locator; later pages pass through here
  // again with what remained. With 4500 records and a size of 2000, the pages hold 2000, 2000 and
  // 500, and the last one has done set to true. totalSize stays 4500 throughout.
  function page({ records, totalSize }: Result, path: string, size: number): QueryResult & { nextRecordsUrl?: string } {
    if (records.length <= size) return { totalSize, done: true, records };
    // The counter keeps locators distinct. The size in the text is not read back, as the map holds
    // it.
    const locator = `01g5e${String(++results).padStart(10, '0')}-${size}`;
    unread.set(locator, { totalSize, records: records.slice(size), size });
    return { totalSize, done: false, nextRecordsUrl: `${path}/query/${locator}`, records: records.slice(0, size) };
  }

  app.register(
    async (api) => {
      api.get<{ Params: { version: string }; Querystring: { q?: string } }>('/query', async ({ params, query }) => {
        if (!query.q) throw new Refusal(400, 'MALFORMED_QUERY', 'A query string has to be specified');
        const path = `/services/data/${params.version}`;
        // The text may stand anywhere in the query, in the same case, and the entry that was added
        // first wins if several match.
        const size = [...partSizes].find(([text]) => query.q!.includes(text))?.[1] ?? PAGE_SIZE;
        return page(runSoql(org.store, query.q, path, checkRead), path, size);
      });

      api.get<{ Params: { version: string; locator: string } }>('/query/:locator', async ({ params }) => {
        const result = unread.get(params.locator);
        if (!result) throw new Refusal(400, 'INVALID_QUERY_LOCATOR', 'invalid query locator');
        // The entry stays in the map, so a client can repeat the request and get the same records.
        // The query itself is not run again.
        return page(result, `/services/data/${params.version}`, result.size);
      });

      api.get<{ Params: { object: string } }>('/sobjects/:object/describe', async ({ params }) => {
        const object = known(org, params.object);
        const rows = org.store.find(object) as AnyRow[];
        return {
          name: object,
          fields: org.store.fieldNames(object).map((name) => describeField(org, object, name, rows)),
        };
      });

      api.get<{ Params: { object: string; id: string } }>('/sobjects/:object/:id', async ({ params }) => {
        const { object, row } = existing(org, params);
        return { attributes: { type: object, url: `/sobjects/${object}/${row.Id}` }, ...row };
      });

      api.patch<{ Params: { object: string; id: string }; Body: Record<string, unknown> }>(
        '/sobjects/:object/:id',
        async ({ params, body, user }, reply) => {
          const { object, row } = changeable(org, user, params);
          if (typeof body !== 'object' || body === null)
            throw new Refusal(400, 'JSON_PARSER_ERROR', 'The body must be an object');
          // All fields are checked before the update, so one bad field leaves the whole record as
          // it was.
          const changes = Object.entries(body).map(([name, value]) => {
            checkChange(object, name);
            const field = org.store.fieldName(object, name);
            if (!field)
              throw new Refusal(400, 'INVALID_FIELD', `No such column '${name}' on sobject of type ${object}`);
            if (SYSTEM_FIELDS.includes(field))
              throw new Refusal(400, 'INVALID_FIELD_FOR_INSERT_UPDATE', `${field} cannot be written`);
            // A field that now holds a number takes only another number, or null to clear it.
            if (typeof row[field] === 'number' && value !== null && typeof value !== 'number')
              throw new Refusal(400, 'JSON_PARSER_ERROR', `Cannot deserialize ${field} from a ${typeof value}`);
            return [field, value];
          });
          // No await stands between this and the update, so another request cannot put its own
          // user here in the meantime.
          org.store.userId = user.Id;
          org.store.update(object, params.id, Object.fromEntries(changes));
          countAgain(org, object, row);
          return reply.code(204).send();
        },
      );

      api.delete<{ Params: { object: string; id: string } }>(
        '/sobjects/:object/:id',
        async ({ params, user }, reply) => {
          const { object, row } = changeable(org, user, params);
          org.store.delete(object, row.Id);
          // The row read before the deletion is still needed, because its Cart__c tells which cart
          // to count again.
          countAgain(org, object, row);
          return reply.code(204).send();
        },
      );

      api.get<{ Params: { id: string } }>('/sobjects/Attachment/:id/:field(^[Bb]ody$)', async ({ params }, reply) => {
        // Called just for its refusal of an unknown id, which is what makes the assertion on the
        // next lookup hold.
        existing(org, { object: 'Attachment', id: params.id });
        const attachment = org.store.get('Attachment', params.id)!;
        return serveFile(reply, attachment);
      });
    },
    { prefix: '/services/data/:version' },
  );

  // Pictures in a page come from the community site, which knows its visitors by a cookie, and has others log in.
  app.get<{ Querystring: { file?: string } }>('/servlet/servlet.FileDownload', async (request, reply) => {
    // A visitor without a session gets the login page as a normal HTML answer, not an error
    // status.
    if (!org.logins.browserUser(sessionCookie(request))) return reply.type('text/html').send(loginPage());
    const attachment = org.store.get('Attachment', request.query.file);
    if (!attachment) throw new Refusal(404, 'NOT_FOUND', 'There is no such file');
    return serveFile(reply, attachment);
  });
}

/**
 * Returns the store's own spelling of the name, which later comparisons such as the one with
 * 'Cart_Line__c' depend on.
 */
function known(org: Org, object: string): string {
  const name = org.store.objectName(object);
  if (!name) throw new Refusal(404, 'NOT_FOUND', 'The requested resource does not exist');
  return name;
}

function existing(org: Org, { object, id }: { object: string; id: string }): { object: string; row: AnyRow } {
  const name = known(org, object);
  const row = org.store.get(name, id) as AnyRow | undefined;
  if (!row)
    throw new Refusal(404, 'NOT_FOUND', 'Provided external ID field does not exist or is not accessible: ' + id);
  return { object: name, row };
}

/** A record that the user may change: one's own, or one on a list that one sees. */
function changeable(org: Org, user: Row<'User'>, params: { object: string; id: string }) {
  // Comes first so that a record that does not exist is answered with 404, and rights are checked
  // only on one that does.
  const found = existing(org, params);
  if (!belongs({ org, user }, found.object, found.row))
    throw new Refusal(400, 'INSUFFICIENT_ACCESS_OR_READONLY', 'insufficient access rights on object id');
  return found;
}

/** A cart's and a list's counts and amounts follow their lines, however those change. */
function countAgain({ store }: Org, object: string, { Id, Cart__c: cart }: AnyRow): void {
  if (object !== 'Cart_Line__c') return;
  // After a deletion the line is gone and only the cart is recounted. After a change it first goes
  // through changeQuantity with the quantity it now holds, so that the recount sees the line's
  // updated amounts.
  const line = store.get('Cart_Line__c', Id);
  if (line) changeQuantity(store, line, line.Quantity_Ordered__c);
  recount(store, cart as string);
}

function describeField(org: Org, object: string, name: string, rows: AnyRow[]) {
  // The type is inferred from the first row that has a value. A field that is empty in all rows,
  // or an object without rows, is described as a string unless it has a picklist.
  const sample = rows.find((row) => (row[name] ?? null) !== null)?.[name];
  const choices = org.store.picklist(object, name);
  const type = choices
    ? 'picklist'
    : typeof sample === 'boolean'
      ? 'boolean'
      : typeof sample === 'number'
        ? 'double'
        : 'string';
  // The label is made from the name: 'Ship_Address_City__c' becomes 'Ship Address City'.
  return {
    name,
    label: name.replace(/__c$/, '').replace(/_/g, ' '),
    type,
    picklistValues: (choices ?? []).map((value) => ({ value, label: value, active: true, defaultValue: false })),
  };
}
