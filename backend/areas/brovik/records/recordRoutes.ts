/*
 * Serves the record operations that the contract describes as data. A route is made for each by
 * answerRecords, filled puts the request's values into the operation's pattern, and run goes by
 * the pattern's shape to list, find, change, remove or save. The work for one request happens in
 * one transaction of asPhone, which the lock in run relies on.
 */
import {
  fieldOf,
  type RecordOperation,
  recordOf,
  recordOperations,
  recordPath,
} from '../../../../contract/tailoringRecords';
import type { Answer } from '../../answer';
import { type Backend, Refusal } from '../../area';
import { type Fields, fieldsOf, isFields } from '../../fields';
import { asPhone, type PhoneTables } from './phoneTables';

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

/** Puts in what the ":names" stand for. */
function filled<Pattern>(pattern: Pattern, values: Fields): Pattern {
  // Works at any depth, so a pattern like { client_uid: ':me' } gets the caller's id. Just
  // undefined counts as missing; null is put in as it is.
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
  // The caller's id comes last, so that a request with a field named "me" can't replace it.
  const operation = filled(pattern, { ...request, me });
  const { record, adds, outdated } = operation;
  if ('list' in operation) {
    const rows = await tables.read(operation.list, operation, limit);
    return record ? rows.map((row) => ({ ...recordOf(row, record), ...adds })) : rows;
  }
  if ('find' in operation) return (await tables.read(operation.find, operation, 1))[0] ?? null;
  /** Nobody else changes the row until the request has been answered. */
  const readVersion = async (table: string, where: Fields): Promise<Fields> => {
    // A lock by name also covers a row that doesn't exist yet, which a row lock couldn't. It has
    // to come before the read, or two requests could both find the version that they expect.
    await tables.lock(`${table} ${JSON.stringify(where)}`);
    const [stored] = await tables.read(table, { where }, 1);
    // A missing row and a missing expected time both count as null and match, which lets a first
    // save through. If somebody has made the row by then, its time differs from null and the
    // answer is 409.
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
  // The key can name several columns: "a,b" looks the row up by both, with the values that are
  // about to be saved.
  if (outdated) {
    const keys = key.split(',').map((column) => [column, row[column]]);
    await readVersion(table, Object.fromEntries(keys));
  }
  // Later parts win, so the columns that the operation itself sets in row replace those that came
  // with the request.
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
