import type { Records } from './records';

type Value = string | number | boolean | null | undefined;
interface System {
  Id: string;
  CreatedDate: string;
  LastModifiedDate: string;
  /** Users; null for the distributor. */
  CreatedById?: string | null;
  LastModifiedById?: string | null;
}
type Fields<N extends string> = N extends keyof Records ? Records[N] : Record<string, Value>;
/** A stored record. It is never changed in place: `update` keeps LastModifiedDate and the list of known fields. */
export type Row<N extends string = string> = Readonly<Fields<N> & System>;
export type AnyRow = Readonly<Record<string, unknown> & System>;

interface Table {
  name: string;
  prefix: string;
  /** Every field any record ever had, by its name in lower case. */
  fields: Map<string, string>;
  spellings: Set<string>;
  rows: Map<string, AnyRow>;
}

const digits = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
const standardPrefixes: Record<string, string> = {
  Account: '001',
  Attachment: '00P',
  Contact: '003',
  Profile: '00e',
  User: '005',
};

/** The organisation's records, by object. Object names are found in any letter case. */
export class Store {
  private readonly tables = new Map<string, Table>();
  private readonly picklists = new Map<string, string[]>();
  private readonly prefixes = new Set<string>();
  private count = 0;
  /** The user whose request is being answered. */
  userId: string | null = null;
  /** The same sequence of numbers in [0, 1) after every start. */
  readonly random = seededRandom(20_240_617);

  /** Makes an object known, so that it can be queried before it has records. */
  define(object: string): void {
    this.tableOrNew(object);
  }

  insert<N extends string>(object: N, fields: Fields<N> & Partial<System>): Row<N> {
    const table = this.tableOrNew(object);
    const now = timestamp();
    const row: AnyRow = {
      CreatedDate: now,
      LastModifiedDate: now,
      CreatedById: this.userId,
      LastModifiedById: this.userId,
      ...trimmed(fields),
      Id: fields.Id ?? this.newId(table),
    };
    this.keep(table, row);
    return row as Row<N>;
  }

  update<N extends string>(object: N, id: string, changes: Partial<Fields<N>>): Row<N> {
    const table = this.tableOrNew(object);
    const old = table.rows.get(id);
    if (!old) throw new Error(`No ${object} ${id}`);
    const row: AnyRow = { ...old, ...trimmed(changes), LastModifiedDate: timestamp(), LastModifiedById: this.userId };
    this.keep(table, row);
    return row as Row<N>;
  }

  delete(object: string, id: string): boolean {
    return this.table(object)?.rows.delete(id) ?? false;
  }

  get<N extends string>(object: N, id: unknown): Row<N> | undefined {
    return this.table(object)?.rows.get(id as string) as Row<N> | undefined;
  }

  /** The records for which `matches` holds, in the order in which they were inserted. */
  find<N extends string>(object: N, matches: (row: Row<N>) => boolean = () => true): Row<N>[] {
    return [...(this.table(object)?.rows.values() ?? [])].filter((row) => matches(row as Row<N>)) as Row<N>[];
  }

  /** A record by its id alone, as a reference from another record gives it. */
  refer(id: unknown): { object: string; row: AnyRow } | undefined {
    for (const table of this.tables.values()) {
      const row = table.rows.get(id as string);
      if (row) return { object: table.name, row };
    }
    return undefined;
  }

  /** The object's own spelling of its name, or nothing when there is no such object. */
  objectName(object: string): string | undefined {
    return this.table(object)?.name;
  }

  objectNames(): string[] {
    return [...this.tables.values()].map((table) => table.name);
  }

  /** The object's own spelling of a field, or nothing when no record ever had it. */
  fieldName(object: string, field: string): string | undefined {
    return this.table(object)?.fields.get(field.toLowerCase());
  }

  fieldNames(object: string): string[] {
    return [...(this.table(object)?.fields.values() ?? [])];
  }

  /** Gives a field the choices that the object's description names. */
  setPicklist(object: string, field: string, choices: string[]): void {
    this.picklists.set(`${object}.${field}`, choices);
  }

  picklist(object: string, field: string): string[] | undefined {
    return this.picklists.get(`${object}.${field}`);
  }

  private table(object: string): Table | undefined {
    return this.tables.get(object.toLowerCase());
  }

  private tableOrNew(object: string): Table {
    let table = this.table(object);
    if (!table) {
      table = {
        name: object,
        prefix: this.newPrefix(object),
        fields: new Map(),
        spellings: new Set(),
        rows: new Map(),
      };
      this.tables.set(object.toLowerCase(), table);
    }
    return table;
  }

  private keep(table: Table, row: AnyRow): void {
    for (const field of Object.keys(row)) {
      if (table.spellings.has(field)) continue;
      table.spellings.add(field);
      table.fields.set(field.toLowerCase(), field);
    }
    table.rows.set(row.Id, row);
  }

  private newPrefix(object: string): string {
    let hash = [...object].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 3844, 7);
    const custom = () => `a${digits[Math.floor(hash / 62)]}${digits[hash % 62]}`;
    while (this.prefixes.has(custom())) hash = (hash + 1) % 3844;
    const prefix = standardPrefixes[object] ?? custom();
    this.prefixes.add(prefix);
    return prefix;
  }

  private newId(table: Table): string {
    return withCheckLetters(`${table.prefix}5e${String(++this.count).padStart(10, '0')}`);
  }
}

/** The organisation keeps no blanks around a text. */
function trimmed(fields: object): Record<string, unknown> {
  const entries = Object.entries(fields).map(([name, value]) => [
    name,
    typeof value === 'string' ? value.trim() : value,
  ]);
  return Object.fromEntries(entries);
}

/** The last three of an id's 18 characters tell which of the first 15 are capitals. */
function withCheckLetters(id: string): string {
  const check = [0, 5, 10].map((start) => {
    const capitals = [...id.slice(start, start + 5)].map((letter) => /[A-Z]/.test(letter));
    return 'ABCDEFGHIJKLMNOPQRSTUVWXYZ012345'[
      capitals.reduce((bits, capital, at) => bits + (capital ? 1 << at : 0), 0)
    ];
  });
  return id + check.join('');
}

/** Moments are written as the organisation writes them, with a zone without colon. */
function timestamp(moment = new Date()): string {
  return moment.toISOString().replace('Z', '+0000');
}

function seededRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
}
