import { type Fields, isFields, isoTime, numberOf } from '@/base/fields';

const orNull = (value: unknown) => (value === '' ? null : value);

/** How to find the value of one field. */
export class Choice<Value> {
  constructor(
    readonly find: (row: Fields, extras: Fields) => Value,
    /** Where `rowOf` writes it. What has no column is among the extras. */
    readonly column?: string,
    readonly written: (value: unknown) => unknown = orNull,
  ) {}

  change<Result>(change: (value: Value) => Result): Choice<Result> {
    return new Choice((row, extras) => change(this.find(row, extras)), this.column, this.written);
  }

  /** The same value, which `rowOf` writes into this column, or among the extras if there is none. */
  storedIn(column?: string, written = this.written): Choice<Value> {
    return new Choice(this.find, column, written);
  }

  or<Default>(fallback: Default): Choice<NonNullable<Value> | Default> {
    return this.change((value) => value ?? fallback);
  }

  /** Zero if there is none. */
  number(): Choice<number> {
    return this.change(numberOf);
  }

  flag(): Choice<boolean> {
    return this.change(Boolean);
  }

  text(): Choice<string> {
    return this.change((value) => String(value ?? '').trim());
  }

  /** As an ISO text, from milliseconds or the text of a date. An unreadable one is an error. */
  time(): Choice<string | null> {
    return this.change((value) => (value ? isoTime(value) : null));
  }
}

/** Names that begin with a dot are those of extras. */
const valueAt = (name: string, row: Fields, extras: Fields) =>
  name.startsWith('.') ? extras[name.slice(1)] : row[name];

const firstWhich =
  (isTaken: (value: unknown) => boolean) =>
  <Value = string>(...names: string[]) =>
    new Choice<Value | null>(
      (row, extras) => {
        for (const name of names) {
          const value = valueAt(name, row, extras);
          if (isTaken(value)) return value as Value;
        }
        return null;
      },
      names.find((name) => !name.startsWith('.')),
    );

/*
 * Much in a row is from somebody else's phone. A list or an object in place of a text counts as nothing:
 * whatever shows the record would fail, and with it the whole list.
 */

/** The first text, number or true that is neither empty nor zero. */
export const filled = firstWhich((value) => Boolean(value) && typeof value !== 'object');

/** The first text, number or flag that is there at all: zero, false and "" count. */
export const given = firstWhich((value) => value !== undefined && typeof value !== 'object');

/** The first value of whatever kind that is neither empty nor zero nor false. */
export const anyIn = firstWhich(Boolean)<unknown>;

export const objectIn = firstWhich(isFields)<Fields>;

/** Without gaps: one in a row of somebody else must not keep the others from being shown. */
export const listIn = <Item = Fields>(...names: string[]): Choice<Item[]> =>
  firstWhich(Array.isArray)<(Item | null)[]>(...names).change((items) =>
    (items ?? []).filter((item) => item !== null),
  );

export const always = <Value>(value: Value) => new Choice(() => value);
export const isoNow = new Choice(() => new Date().toISOString());

type FieldTable = Readonly<Record<string, Choice<unknown>>>;

export type RecordOf<Table extends FieldTable> = {
  [Name in keyof Table]: Table[Name] extends Choice<infer Value> ? Value : never;
};

/**
 * Reads a record from a row: a table says for each field where its value comes from.
 *
 * A row's extras are what has no column of its own. They are in one of its columns as JSON, which in older rows
 * also repeats other values. In a table, their names begin with a dot:
 *
 *     const table = { clientName: filled('client_name', '.clientName').or('') };
 *     mapFields(table, row, fieldsOf(row.payload)).clientName;
 */
export function mapFields<Table extends FieldTable>(
  table: Table,
  row: Fields,
  extras: Fields = {},
): RecordOf<Table> {
  const entries = Object.entries(table).map(([name, choice]) => [name, choice.find(row, extras)]);
  return Object.fromEntries(entries);
}

export const columnOf = (name: string): string =>
  name.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);

type Chooser<Value> = (name: string, column: string) => Choice<Value>;

type Words<Text extends string> = Text extends `${infer First} ${infer Others}`
  ? First | Words<Others>
  : Text;

/** The same choice for several fields of a record: `fieldsEach('clientUid clientName', …)`. */
export const fieldsEach = <const Names extends string, Value>(
  names: Names,
  choose: Chooser<Value>,
): Record<Words<Names>, Choice<Value>> =>
  Object.fromEntries(
    names.split(' ').map((name) => [name, choose(name, columnOf(name))]),
  ) as Record<Words<Names>, Choice<Value>>;

/**
 * The same choice for the columns of several fields, which are named as in the record. With `filled`, `given` and
 * the like, a record may also name a value as its column: `columnsEach('jobRef piStatus', filled)`.
 */
export const columnsEach = (names: string, choose: Chooser<unknown>): FieldTable =>
  Object.fromEntries(
    names.split(' ').map((name) => [columnOf(name), choose(name, columnOf(name))]),
  );

type Kept<Value> = [Value] extends [null] ? string | null : Value;

function readerOf(fallback: unknown) {
  if (Array.isArray(fallback)) return listIn;
  if (isFields(fallback)) return objectIn;
  return typeof fallback === 'string' ? filled : given;
}

const tableOf = <Defaults extends Fields>(
  defaults: Defaults,
  placesOf: (name: string) => string[],
) =>
  Object.fromEntries(
    Object.entries(defaults).map(([name, fallback]) => {
      const found = (readerOf(fallback) as typeof anyIn)(...placesOf(name)).or(fallback);
      if (typeof fallback === 'boolean') return [name, found.flag()];
      return [name, typeof fallback === 'number' ? found.number() : found];
    }),
  ) as { [Name in keyof Defaults]: Choice<Kept<Defaults[Name]>> };

/**
 * For fields that have the column of the same name. Names each with the value for an empty column; those with a
 * number become numbers.
 */
export const sameNames = <Defaults extends Fields>(defaults: Defaults) =>
  tableOf(defaults, (name) => [columnOf(name), `.${name}`]);

/** The same for fields without a column. */
export const inExtras = <Defaults extends Fields>(defaults: Defaults) =>
  tableOf(defaults, (name) => [`.${name}`]);

/** The row of a record that the table reads, or of a part of it. */
export function rowOf(table: FieldTable, record: Fields, extrasColumn: string): Fields {
  const [row, extras]: [Fields, Fields] = [{}, {}];
  for (const [name, value] of Object.entries(record)) {
    const { column, written } = (Object.hasOwn(table, name) && table[name]) || {};
    if (column && written) row[column] = written(value);
    else extras[name] = orNull(value);
  }
  return { ...row, [extrasColumn]: extras };
}
