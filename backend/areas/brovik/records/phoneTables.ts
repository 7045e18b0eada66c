import type { SortedRows } from '../../../../contract/tailoringRecords';
import { quoteName, type Transaction } from '../../../hosted/database';
import { toRestError } from '../../../hosted/rest/errors';
import { runRest } from '../../../hosted/rest/handler';
import type { Caller } from '../../answer';
import { type Backend, Refusal } from '../../area';
import type { Fields } from '../../fields';

/** The tables as the phone of one person reaches them. */
export class PhoneTables {
  constructor(
    private readonly transaction: Transaction,
    private readonly catalog: Backend['catalog'],
  ) {}

  async read(table: string, wanted: SortedRows, limit?: unknown): Promise<Fields[]> {
    const parameters = { ...parametersOf(wanted), ...(limit ? { limit: `${limit}` } : {}) };
    return (await this.ask('GET', table, parameters)).rows;
  }

  /** Very long lists are cut: `total` counts all of it. */
  readAll(table: string, wanted: SortedRows): Promise<{ rows: Fields[]; total: number | null }> {
    return this.ask('GET', table, parametersOf(wanted), undefined, 'count=exact');
  }

  async save(table: string, key: string, row: Fields): Promise<Fields | null> {
    const parameters = { on_conflict: key };
    const { rows } = await this.ask('POST', table, parameters, this.stamped(table, row));
    return rows[0] ?? null;
  }

  async change(table: string, where: Fields, changes: Fields): Promise<Fields | null> {
    const parameters = parametersOf({ where });
    const { rows } = await this.ask('PATCH', table, parameters, this.stamped(table, changes));
    return rows[0] ?? null;
  }

  async remove(table: string, where: Fields): Promise<void> {
    await this.ask('DELETE', table, parametersOf({ where }));
  }

  /** Only one request at a time can go on, until the end of the transaction. */
  async lock(name: string): Promise<void> {
    await this.transaction.query('select pg_advisory_xact_lock(hashtext($1))', [name]);
  }

  /** Nobody else changes or deletes the row, until the end of the transaction. */
  async lockRow(table: string, id: string): Promise<void> {
    await this.transaction.query(`select from ${quoteName(table)} where id = $1 for update`, [id]);
  }

  columnsOf(table: string): string[] {
    return [...this.catalog.table(table).columns.keys()];
  }

  private stamped(table: string, row: Fields): Fields {
    const hasTime = this.columnsOf(table).includes('updated_at');
    return { ...row, ...(hasTime && { updated_at: new Date().toISOString() }) };
  }

  private ask(
    method: string,
    path: string,
    parameters: Record<string, string>,
    row?: Fields,
    prefer = 'return=representation,resolution=merge-duplicates',
  ) {
    return runRest<Fields>(this.transaction, this.catalog, {
      method,
      path,
      parameters: new URLSearchParams(parameters),
      prefer,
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

/** Works in one transaction, with the rights that the person who asks has in the tables. */
export async function asPhone<Result>(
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
