import {
  fieldOf,
  type RecordOperation,
  recordOf,
  recordOperations,
  recordPath,
  type SortedRows,
} from '../../../../contract/tailoringRecords';
import type { Transaction } from '../../../hosted/database';
import { toRestError } from '../../../hosted/rest/errors';
import { runRest } from '../../../hosted/rest/handler';
import type { Answer, Caller } from '../../answer';
import { type Backend, Refusal } from '../../area';
import { type Fields, fieldsOf, isFields } from '../../fields';

/** Answers the operations of `contract/`, each with the rights that the person who asks has in the tables. */
export function answerRecords(answer: Answer, backend: Backend): void {
  for (const group of Object.values(recordOperations)) {
    for (const [name, operation] of Object.entries<RecordOperation>(group)) {
      answer(recordPath(name), (request, caller) =>
        asPhone(backend, caller, (tables) => run(tables, operation, request, caller.me)),
      );
    }
  }
}

/** The tables as the phone of one person reaches them. */
class PhoneTables {
  constructor(
    private readonly transaction: Transaction,
    private readonly catalog: Backend['catalog'],
  ) {}

  read(table: string, rows: SortedRows, limit: unknown): Promise<Fields[]> {
    return this.ask('GET', table, {
      ...parametersOf(rows),
      ...(limit ? { limit: `${limit}` } : {}),
    });
  }

  async save(table: string, key: string, row: Fields): Promise<Fields | null> {
    const parameters = { on_conflict: key };
    const [saved = null] = await this.ask('POST', table, parameters, this.stamped(table, row));
    return saved;
  }

  async change(table: string, where: Fields, changes: Fields): Promise<Fields | null> {
    const parameters = parametersOf({ where });
    const [changed = null] = await this.ask(
      'PATCH',
      table,
      parameters,
      this.stamped(table, changes),
    );
    return changed;
  }

  async remove(table: string, where: Fields): Promise<void> {
    await this.ask('DELETE', table, parametersOf({ where }));
  }

  /** Only one request at a time can go on, until the end of the transaction. */
  async lock(name: string): Promise<void> {
    await this.transaction.query('select pg_advisory_xact_lock(hashtext($1))', [name]);
  }

  columnsOf(table: string): string[] {
    return [...this.catalog.table(table).columns.keys()];
  }

  private stamped(table: string, row: Fields): Fields {
    const hasTime = this.columnsOf(table).includes('updated_at');
    return { ...row, ...(hasTime && { updated_at: new Date().toISOString() }) };
  }

  private ask(method: string, path: string, parameters: Record<string, string>, row?: Fields) {
    return runRest<Fields>(this.transaction, this.catalog, {
      method,
      path,
      parameters: new URLSearchParams(parameters),
      prefer: 'return=representation,resolution=merge-duplicates',
      body: JSON.stringify(row),
    });
  }
}

const quoted = (value: unknown) => `"${String(value).replace(/["\\]/g, '\\$&')}"`;

const conditionOf = (value: unknown): string =>
  Array.isArray(value) ? `in.(${value.map(quoted)})` : `eq.${value}`;

/** The address of these rows, after that of their table. */
function parametersOf({ where = {}, either, conditions = [], newest, sorted }: SortedRows) {
  const order = newest ? `${newest}.desc` : sorted?.join();
  return {
    ...Object.fromEntries(
      Object.entries(where).map(([column, value]) => [column, conditionOf(value)]),
    ),
    ...(either && {
      or: `(${either.columns.map((column) => `${column}.eq.${quoted(either.is)}`)})`,
    }),
    ...Object.fromEntries(
      conditions.map(([column, operator, value]) => [column, `${operator}.${value}`]),
    ),
    ...(order && { order }),
  };
}

async function asPhone<Result>(
  { database, catalog }: Backend,
  { session, address }: Caller,
  work: (tables: PhoneTables) => Promise<Result>,
): Promise<Result> {
  const phone = { role: 'anon', headers: { 'x-orvanta-session': session.token }, address } as const;
  try {
    return await database.as(phone, (transaction) => work(new PhoneTables(transaction, catalog)));
  } catch (error) {
    throw error instanceof Refusal ? error : refusalOf(error);
  }
}

/** The same words and code as from the table. The session has been checked before, so 401 isn't meant. */
function refusalOf(error: unknown): unknown {
  const { status, code, message } = toRestError(error);
  if (status >= 500) return error;
  return new Refusal(status === 401 ? 403 : (status as 400), code, message);
}

/** Puts in what the ":names" stand for. */
function filled<Pattern>(pattern: Pattern, values: Fields): Pattern {
  if (typeof pattern === 'string' && pattern.startsWith(':')) {
    const value = values[pattern.slice(1)];
    if (value === undefined) {
      throw new Refusal(400, 'bad_request', `“${pattern.slice(1)}” is missing.`);
    }
    return value as Pattern;
  }
  if (Array.isArray(pattern)) return pattern.map((part) => filled(part, values)) as Pattern;
  if (!isFields(pattern)) return pattern;
  const parts = Object.entries(pattern).map(([name, part]) => [name, filled(part, values)]);
  return Object.fromEntries(parts);
}

async function run(
  tables: PhoneTables,
  pattern: RecordOperation,
  { limit, expectedUpdatedAt = null, ...request }: Fields,
  me: string,
): Promise<unknown> {
  const operation = filled(pattern, { ...request, me });
  const { record, adds, outdated } = operation;
  if ('list' in operation) {
    const rows = await tables.read(operation.list, operation, limit);
    return record ? rows.map((row) => ({ ...recordOf(row, record), ...adds })) : rows;
  }
  if ('find' in operation) return (await tables.read(operation.find, operation, 1))[0] ?? null;
  /** Nobody else changes the row until the request has been answered. */
  const readVersion = async (table: string, where: Fields): Promise<Fields> => {
    await tables.lock(`${table} ${JSON.stringify(where)}`);
    const [stored] = await tables.read(table, { where }, 1);
    if ((stored?.updated_at ?? null) === expectedUpdatedAt) return stored ?? {};
    throw new Refusal(409, 'PT409', outdated ?? '');
  };
  if ('change' in operation) {
    const { change: table, where, changes } = operation;
    const stored = outdated ? await readVersion(table, where) : {};
    const whole = record && {
      [record]: { ...fieldsOf(stored[record]), ...fieldsOf(changes[record]) },
    };
    return tables.change(table, where, { ...changes, ...whole });
  }
  if ('remove' in operation) {
    await tables.remove(operation.remove, operation.where);
    return true;
  }
  const { save: table, key, row, takesRow } = operation;
  if (outdated) {
    const keys = key.split(',').map((column) => [column, row[column]]);
    await readVersion(table, Object.fromEntries(keys));
  }
  return tables.save(table, key, {
    ...(takesRow && request),
    ...(record && rowOf(request, tables.columnsOf(table), record)),
    ...row,
  });
}

/** The columns that a record of the app fills, with all of it in the given one. When it was made, the server knows. */
const rowOf = (record: Fields, columns: string[], whole: string): Fields => ({
  ...Object.fromEntries(
    columns
      .filter((column) => column !== 'created_at' && record[fieldOf(column)] !== undefined)
      .map((column) => [column, record[fieldOf(column)]]),
  ),
  [whole]: record,
});
