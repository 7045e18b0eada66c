import { type Fields, fieldsOf } from '@/base/fields';
import type { Rows, SortedRows } from '@/contract/tailoringRecords';
import { supabase } from '@/server/client';
import { isRefused } from '@/server/requestErrors';
import { withSecondTry } from '@/server/secondTry';
import { serviceFor } from './recordService';
import { checkSession } from './session';

/*
 * All records are read and written here: through the API service if it has such an operation and the build
 * asks for it, and otherwise from and to the tables.
 */

interface ListedRows extends SortedRows {
  /** Each word of the text must be in one of these columns. */
  search?: { columns: readonly string[]; text: string };
  /** Without it: every column. The service always gives all. */
  columns?: readonly string[];
  /** Without it: all. */
  limit?: number;
}

interface Page {
  rows: Fields[];
  /** Of all rows that are wanted, also on other pages. */
  count: number;
}

/** Nobody's rows need no request. */
const isNobodys = ({ where = {}, either }: Rows): boolean =>
  either?.is.trim() === '' || Object.values(where).some((value) => value === '');

const quoted = (value: string) => `"${value.replace(/["\\]/g, '\\$&')}"`;

/** A pattern that finds the word itself: some of its letters may mean "anything" in patterns. */
const containing = (word: string) =>
  quoted(`%${word.replace(/[\\%_]/g, '\\$&').replaceAll('*', '_')}%`);

function select(table: string, wanted: ListedRows, options: { count?: 'exact' } = {}) {
  const { where = {}, either, conditions = [], search, columns } = wanted;
  const query = supabase.from(table).select((columns?.join() ?? '*') as '*', options);
  for (const [column, value] of Object.entries(where)) {
    if (Array.isArray(value)) query.in(column, value);
    else query.eq(column, value);
  }
  if (either) {
    query.or(either.columns.map((column) => `${column}.eq.${quoted(either.is)}`).join());
  }
  for (const [column, operator, value] of conditions) query.filter(column, operator, value);
  for (const word of search?.text.split(/\s+/).filter(Boolean) ?? []) {
    query.or(search?.columns.map((column) => `${column}.ilike.${containing(word)}`).join() ?? '');
  }
  if (wanted.newest) query.order(wanted.newest, { ascending: false });
  for (const column of wanted.sorted ?? []) query.order(column);
  return query;
}

async function write<Result>(request: PromiseLike<{ data: Result }>): Promise<Result> {
  try {
    return (await request).data;
  } catch (error) {
    if (isRefused(error)) await checkSession();
    throw error;
  }
}

export async function listRows(table: string, wanted: ListedRows): Promise<Fields[]> {
  if (isNobodys(wanted)) return [];
  const { columns: _, limit, ...rows } = wanted;
  const service = serviceFor<Fields[]>({ list: table, ...rows });
  if (service) return service({ limit });
  const query = select(table, wanted);
  if (wanted.limit !== undefined) query.limit(Math.max(1, wanted.limit));
  const { data } = await query.throwOnError();
  if (!data.length) await checkSession();
  return data;
}

/** The rows from this one on, counted from 0, as many as `limit` says. */
export async function listPage(
  table: string,
  wanted: ListedRows & { limit: number },
  from: number,
): Promise<Page> {
  if (isNobodys(wanted)) return { rows: [], count: 0 };
  const query = select(table, wanted, { count: 'exact' }).range(from, from + wanted.limit - 1);
  const { data, count } = await query.throwOnError();
  if (!data.length) await checkSession();
  return { rows: data, count: count ?? data.length };
}

/** The newest one, if there may be several. */
export async function findRow(
  table: string,
  wanted: Rows & { newest?: string },
): Promise<Fields | null> {
  if (isNobodys(wanted)) return null;
  const service = serviceFor<Fields | null>({ find: table, ...wanted });
  if (service) return service();
  const [row = null] = await listRows(table, { ...wanted, limit: 1 });
  return row;
}

/** Replaces the row with the same key, if there is one. Returns what is stored then. */
export const saveRow = (table: string, row: Fields, key = 'id'): Promise<Fields> =>
  withSecondTry(() => {
    const service = serviceFor<Fields>({ save: table, key, row });
    if (service) return service();
    const query = supabase.from(table).upsert(row, { onConflict: key }).select().single();
    return write(query.throwOnError());
  });

/** Fails if the row is there already. */
export const addRow = (table: string, row: Fields): Promise<Fields> =>
  write(supabase.from(table).insert(row).select().single().throwOnError());

/** For a row that the phone has named: if it is there already, its first answer was lost. */
export async function addRowOnce(
  table: string,
  row: Fields,
  key: readonly string[] = ['id'],
): Promise<Fields> {
  try {
    return await addRow(table, row);
  } catch (error) {
    const where = Object.fromEntries(key.map((column) => [column, row[column]]));
    const stored = fieldsOf(error).code === '23505' ? await findRow(table, { where }) : null;
    if (!stored) throw error;
    return stored;
  }
}

/**
 * `where` also says what the row has to hold. So it isn't sent a second time: the first one would be in its
 * way. Null if there is no such row, or none that the person may change.
 */
export async function changeRowWith(
  table: string,
  where: Readonly<Record<string, string>>,
  changes: Fields,
): Promise<Fields | null> {
  const service = serviceFor<Fields | null>({ change: table, where, changes });
  if (service) return service();
  const query = supabase.from(table).update(changes).match(where).select().maybeSingle();
  const row = await write(query.throwOnError());
  if (!row) await checkSession();
  return row;
}

/** The same for a row that `where` only names. */
export const changeRow = (...change: Parameters<typeof changeRowWith>): Promise<Fields | null> =>
  withSecondTry(() => changeRowWith(...change));

export async function removeRow(
  table: string,
  where: Readonly<Record<string, string>>,
): Promise<void> {
  if (isNobodys({ where })) return;
  const removed = await withSecondTry(async () => {
    const service = serviceFor<void>({ remove: table, where });
    if (service) return service();
    return write(supabase.from(table).delete().match(where).select().throwOnError());
  });
  if (removed?.length === 0) await checkSession();
}
