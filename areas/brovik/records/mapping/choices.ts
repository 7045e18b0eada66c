import { type Fields, isFields, isoTime, numberOf } from '@/base/fields';

/** How to find the value of one field. */
export class Choice<Value> {
  constructor(readonly find: (row: Fields, copy: Fields) => Value) {}

  change<Result>(change: (value: Value) => Result): Choice<Result> {
    return new Choice((row, copy) => change(this.find(row, copy)));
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

/** Names with a dot are looked up in the copy. */
const valueAt = (name: string, row: Fields, copy: Fields) =>
  name.startsWith('.') ? copy[name.slice(1)] : row[name];

const firstWhich =
  (isTaken: (value: unknown) => boolean) =>
  <Value = string>(...names: string[]) =>
    new Choice<Value | null>((row, copy) => {
      for (const name of names) {
        const value = valueAt(name, row, copy);
        if (isTaken(value)) return value as Value;
      }
      return null;
    });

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

export const timeIn = (...names: string[]) => filled(...names).time();

/** Without gaps: one in a row of somebody else must not keep the others from being shown. */
export const listIn = <Item = Fields>(...names: string[]): Choice<Item[]> =>
  firstWhich(Array.isArray)<(Item | null)[]>(...names).change((items) =>
    (items ?? []).filter((item) => item !== null),
  );

export const always = <Value>(value: Value) => new Choice(() => value);
export const isoNow = new Choice(() => new Date().toISOString());

export type FieldTable = Readonly<Record<string, Choice<unknown>>>;

export type RecordOf<Table extends FieldTable> = {
  [Name in keyof Table]: Table[Name] extends Choice<infer Value> ? Value : never;
};

/**
 * Reads a record from a row, or writes a row from a record: a table says for each field where its
 * value comes from.
 *
 * Many rows hold the whole record a second time, as JSON in one column. In the names of a table, that
 * copy's fields have a dot:
 *
 *     const table = { clientName: filled('.clientName', 'client_name').or('') };
 *     mapFields(table, row, fieldsOf(row.payload)).clientName;
 */
export function mapFields<Table extends FieldTable>(
  table: Table,
  row: Fields,
  copy: Fields = {},
): RecordOf<Table> {
  const entries = Object.entries(table).map(([name, choice]) => [name, choice.find(row, copy)]);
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

type Kept<Value> = Value extends null ? string | null : Value;

/**
 * For records whose every field is the column of the same name. Names each field with the value for
 * an empty column; those with a number become numbers.
 */
export const sameNames = <Defaults extends Fields>(defaults: Defaults) =>
  Object.fromEntries(
    Object.entries(defaults).map(([name, fallback]) => {
      const read = isFields(fallback) ? objectIn : Array.isArray(fallback) ? listIn : filled;
      const found = (read as typeof anyIn)(columnOf(name)).or(fallback);
      return [name, typeof fallback === 'number' ? found.number() : found];
    }),
  ) as { [Name in keyof Defaults]: Choice<Kept<Defaults[Name]>> };
