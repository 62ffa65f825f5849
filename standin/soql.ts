import {
  parseQuery,
  type FieldType,
  type OrderByClause,
  type Query,
  type QueryBase,
  type WhereClause,
} from '@jetstreamapp/soql-parser-js';
import * as days from 'date-fns';
import { Refusal } from './errors';
import type { AnyRow, Store } from './store';

export interface QueryResult {
  totalSize: number;
  done: boolean;
  records: Record<string, unknown>[];
}

/** Refuses a field that the user may not read. */
type Check = (object: string, field: string) => void;

/** Answers any query text from the store; `dataPath` is the data API's path, which each record's address begins with. */
export function runSoql(store: Store, soql: string, dataPath: string, checkRead?: Check): QueryResult {
  let query: Query;
  try {
    query = parseQuery(soql);
  } catch (error) {
    throw malformed((error as Error).message);
  }
  return new QueryRun(store, dataPath, checkRead).answer(query, query.sObject ?? '');
}

const malformed = (message: string) => new Refusal(400, 'MALFORMED_QUERY', message);

type Test = (row: AnyRow) => boolean;
/** One step of a condition: a bracket, AND, OR, NOT or a test of one record. */
type Token = '(' | ')' | 'AND' | 'OR' | 'NOT' | Test;

class QueryRun {
  constructor(
    private readonly store: Store,
    private readonly dataPath: string,
    private readonly checkRead: Check = () => undefined,
  ) {}

  answer(query: QueryBase, object: string): QueryResult {
    const name = this.store.objectName(object);
    if (!name) throw new Refusal(400, 'INVALID_TYPE', `sObject type '${object}' is not supported.`);
    return this.answerFrom(this.store.find(name) as AnyRow[], query, name);
  }

  private answerFrom(candidates: AnyRow[], query: QueryBase, object: string): QueryResult {
    if (query.groupBy || query.having) throw malformed('GROUP BY is not answered here');
    let rows = query.where ? candidates.filter(this.condition(query.where, object)) : [...candidates];
    for (const clause of [query.orderBy ?? []].flat().reverse()) rows.sort(this.order(clause, object));
    rows = rows.slice(query.offset ?? 0, query.limit === undefined ? undefined : (query.offset ?? 0) + query.limit);

    const fields = query.fields ?? [];
    const [only] = fields;
    const counts = only?.type === 'FieldFunctionExpression' && /^count$/i.test(only.functionName);
    if (counts && fields.length === 1 && !only.parameters.length)
      return { totalSize: rows.length, done: true, records: [] };
    return { totalSize: rows.length, done: true, records: rows.map((row) => this.select(row, object, fields)) };
  }

  private select(row: AnyRow, object: string, fields: FieldType[]): Record<string, unknown> {
    const record = this.described(row, object);
    for (const field of fields) {
      if (field.type === 'FieldSubquery') {
        record[field.subquery.relationshipName] = this.children(row, field.subquery.relationshipName, field.subquery);
      } else if (field.type === 'Field') {
        this.put(record, row, object, [field.field]);
      } else if (field.type === 'FieldRelationship') {
        this.put(record, row, object, [...field.relationships, field.field]);
      } else if (field.type === 'FieldFunctionExpression' && /^tolabel$/i.test(field.functionName)) {
        this.put(record, row, object, String(field.parameters[0]).split('.'));
      } else {
        throw malformed(`${'rawValue' in field ? field.rawValue : field.type} is not answered here`);
      }
    }
    return record;
  }

  private described(row: AnyRow, object: string): Record<string, unknown> {
    return { attributes: { type: object, url: `${this.dataPath}/sobjects/${object}/${row.Id}` } };
  }

  /** Writes one field into the reply, nested under its relationships. */
  private put(record: Record<string, unknown>, row: AnyRow, object: string, [name, ...deeper]: string[]): void {
    if (!deeper.length) {
      this.checkRead(object, name);
      const field = this.store.fieldName(object, name) ?? name;
      record[field] = row[field] ?? null;
      return;
    }
    const reference = this.reference(object, name);
    const parent = this.store.refer(row[reference]);
    const relationship = reference.replace(/__c$/, '__r').replace(/([^_])Id$/, '$1');
    if (!parent) {
      record[relationship] = null;
      return;
    }
    const nested = (record[relationship] ??= this.described(parent.row, parent.object)) as Record<string, unknown>;
    this.put(nested, parent.row, parent.object, deeper);
  }

  /** The field that holds the id behind a relationship: `Cart__c` behind `Cart__r`, `ContactId` behind `Contact`. */
  private reference(object: string, relationship: string): string {
    const field = /__r$/i.test(relationship) ? relationship.replace(/__r$/i, '__c') : `${relationship}Id`;
    this.checkRead(object, field);
    return this.store.fieldName(object, field) ?? field;
  }

  private value(row: AnyRow, object: string, path: string): unknown {
    const [name, ...deeper] = path.split('.');
    if (!deeper.length) {
      this.checkRead(object, name);
      return row[this.store.fieldName(object, name) ?? name] ?? null;
    }
    const parent = this.store.refer(row[this.reference(object, name)]);
    return parent ? this.value(parent.row, parent.object, deeper.join('.')) : null;
  }

  /** Child records are found by the relationship's name, which is the child object's in the plural. */
  private children(parent: AnyRow, relationship: string, query: QueryBase): QueryResult | null {
    const plain = (name: string) =>
      name
        .replace(/__[cr]$/i, '')
        .replace(/s$/i, '')
        .toLowerCase();
    const object = this.store.objectNames().find((name) => plain(name) === plain(relationship));
    if (!object) throw new Refusal(400, 'INVALID_FIELD', `Didn't understand relationship '${relationship}'.`);
    const rows = (this.store.find(object) as AnyRow[]).filter(
      (row) => row.Id !== parent.Id && Object.values(row).includes(parent.Id),
    );
    const result = this.answerFrom(rows, query, object);
    return result.totalSize ? result : null;
  }

  private order(clause: OrderByClause, object: string): (a: AnyRow, b: AnyRow) => number {
    if (!('field' in clause)) throw malformed('ORDER BY a function is not answered here');
    const direction = clause.order === 'DESC' ? -1 : 1;
    const nulls = clause.nulls === 'LAST' ? 1 : -1;
    return (a, b) => {
      const [left, right] = [this.value(a, object, clause.field), this.value(b, object, clause.field)];
      if (left === null || right === null) return left === right ? 0 : left === null ? nulls : -nulls;
      return direction * compare(left, right);
    };
  }

  private condition(where: WhereClause, object: string): Test {
    const tokens = this.tokens(where, object);
    const next = (...wanted: Token[]) => wanted.includes(tokens[0]) && tokens.shift() !== undefined;
    const single = (): Test => {
      if (next('NOT')) {
        const negated = single();
        return (row) => !negated(row);
      }
      if (next('(')) {
        const inner = either();
        if (!next(')')) throw malformed('A bracket is not closed');
        return inner;
      }
      const test = tokens.shift();
      if (typeof test !== 'function') throw malformed(`Unexpected ${test ?? 'end of the condition'}`);
      return test;
    };
    const all = (): Test => {
      const tests = [single()];
      while (next('AND')) tests.push(single());
      return (row) => tests.every((test) => test(row));
    };
    const either = (): Test => {
      const tests = [all()];
      while (next('OR')) tests.push(all());
      return (row) => tests.some((test) => test(row));
    };
    const test = either();
    if (tokens.length) throw malformed(`Unexpected ${tokens[0]}`);
    return test;
  }

  /** The parser hands a condition over as a chain whose links count their brackets; this lays the chain out flat. */
  private tokens(where: WhereClause, object: string): Token[] {
    const { left } = where;
    const tokens: Token[] = Array(left && 'openParen' in left ? (left.openParen ?? 0) : 0).fill('(');
    if (left && 'operator' in left) {
      tokens.push(this.test(left, object), ...Array<Token>(left.closeParen ?? 0).fill(')'));
    }
    if ('operator' in where) tokens.push(where.operator, ...this.tokens(where.right, object));
    return tokens;
  }

  private test(condition: Extract<NonNullable<WhereClause['left']>, { operator: unknown }>, object: string): Test {
    if (!('field' in condition)) throw malformed('A condition on a function is not answered here');
    const operator = condition.operator.toUpperCase();
    const read = (row: AnyRow) => this.value(row, object, condition.field);

    if ('valueQuery' in condition) {
      const [field] = condition.valueQuery.fields ?? [];
      const key = field?.type === 'Field' ? field.field : 'Id';
      const inner = condition.valueQuery.sObject ?? '';
      const found = this.answer(condition.valueQuery, inner).records;
      const values = new Set(found.map((record) => record[this.store.fieldName(inner, key) ?? key]));
      return (row) => values.has(read(row)) === (operator === 'IN');
    }

    const types = [condition.literalType ?? []].flat();
    const operands = [condition.value].flat().map((text, at) => operand(text, types[at] ?? types[0]));
    const [first] = operands;
    switch (operator) {
      case '=':
      case 'IN':
        return (row) => operands.some((wanted) => equal(read(row), wanted));
      case '!=':
      case '<>':
      case 'NOT IN':
        return (row) => !operands.some((wanted) => equal(read(row), wanted));
      case 'LIKE': {
        const pattern = likePattern([condition.value].flat()[0]);
        return (row) => pattern.test(String(read(row) ?? ''));
      }
      case 'INCLUDES':
      case 'EXCLUDES':
        return (row) => {
          const chosen = String(read(row) ?? '').split(';');
          const hit = operands.some((wanted) =>
            String(wanted)
              .split(';')
              .every((part) => chosen.includes(part)),
          );
          return hit === (operator === 'INCLUDES');
        };
      case '<':
        return (row) => ordered(read(row), first, (value, from) => value < from);
      case '>=':
        return (row) => ordered(read(row), first, (value, from) => value >= from);
      case '>':
        return (row) => ordered(read(row), first, (value, _, to) => value > to);
      case '<=':
        return (row) => ordered(read(row), first, (value, _, to) => value <= to);
      default:
        throw malformed(`Unknown operator ${operator}`);
    }
  }
}

/** A day or a longer stretch of time named by a date or a date literal; both ends belong to it. */
class Span {
  constructor(
    readonly from: number,
    readonly to: number,
  ) {}
}
type Operand = string | number | boolean | null | Span;

function operand(text: string, type: string | undefined): Operand {
  switch (type) {
    case 'STRING':
      return text
        .slice(1, -1)
        .replace(/\\(.)/gs, (_, letter: string) => ({ n: '\n', r: '\r', t: '\t' })[letter] ?? letter);
    case 'NULL':
      return null;
    case 'BOOLEAN':
      return /true/i.test(text);
    case 'INTEGER':
    case 'DECIMAL':
      return Number(text);
    case 'DATETIME':
      return new Span(Date.parse(text), Date.parse(text));
    case 'DATE': {
      const day = days.parseISO(text);
      return new Span(+day, +days.endOfDay(day));
    }
    case 'DATE_LITERAL':
    case 'DATE_N_LITERAL':
      return literalSpan(text.toUpperCase());
    default:
      throw malformed(`The value ${text} is not understood`);
  }
}

const units: Record<string, [start: (day: Date) => Date, add: (day: Date, amount: number) => Date]> = {
  DAY: [days.startOfDay, days.addDays],
  WEEK: [(day) => days.startOfWeek(day), days.addWeeks],
  MONTH: [days.startOfMonth, days.addMonths],
  QUARTER: [days.startOfQuarter, days.addQuarters],
  YEAR: [days.startOfYear, days.addYears],
};
const literalNames: Record<string, string> = {
  TODAY: 'THIS_DAY',
  YESTERDAY: 'LAST_DAY',
  TOMORROW: 'NEXT_DAY',
  LAST_90_DAYS: 'LAST_N_DAYS:90',
  NEXT_90_DAYS: 'NEXT_N_DAYS:90',
};

function literalSpan(text: string): Span {
  const [name, amount = '1'] = (literalNames[text] ?? text).replace('FISCAL_', '').split(':');
  const count = Number(amount);
  const [, ago, which, unit] = /^(?:N_([A-Z]+)S_AGO|(LAST|THIS|NEXT)_(?:N_)?([A-Z]+?)S?)$/.exec(name) ?? [];
  const [start, add] = units[ago ?? unit] ?? [];
  if (!start || !add) throw malformed(`The date ${text} is not understood`);
  // The last n days end with today, while the last n weeks, months and years end before the current one.
  const last = [-count, name === 'LAST_N_DAYS' ? 1 : 0];
  const [from, to] = ago ? [-count, 1 - count] : which === 'LAST' ? last : which === 'NEXT' ? [1, 1 + count] : [0, 1];
  const current = start(new Date());
  return new Span(+add(current, from), +add(current, to) - 1);
}

function likePattern(literal: string): RegExp {
  const pattern = literal
    .slice(1, -1)
    .replace(/\\(.)|([%_])|([^\w\s])/gs, (_, escaped: string, wild: string, sign: string) => {
      if (wild) return wild === '%' ? '.*' : '.';
      return (escaped ?? sign).replace(/\W/, '\\$&');
    });
  return new RegExp(`^${pattern}$`, 'is');
}

function moment(value: unknown): number {
  // A date without time is that day here, not midnight elsewhere.
  return +days.parseISO(String(value).replace(/([+-]\d\d)(\d\d)$/, '$1:$2'));
}

function equal(value: unknown, wanted: Operand): boolean {
  if (wanted instanceof Span) return ordered(value, wanted, (at, from, to) => at >= from && at <= to);
  if (wanted === null || wanted === '') return value === null || value === '';
  // A checkbox is never empty.
  if (typeof wanted === 'boolean') return (value ?? false) === wanted;
  return value !== null && compare(value, wanted) === 0;
}

function ordered(
  value: unknown,
  wanted: Operand,
  holds: (value: number, from: number, to: number) => boolean,
): boolean {
  if (value === null || wanted === null) return false;
  if (wanted instanceof Span) return holds(moment(value), wanted.from, wanted.to);
  return holds(compare(value, wanted), 0, 0);
}

const collator = new Intl.Collator('en', { sensitivity: 'accent' });

function compare(a: unknown, b: unknown): number {
  if (typeof a === 'number' || typeof b === 'number') return Number(a) - Number(b);
  return collator.compare(String(a), String(b));
}
