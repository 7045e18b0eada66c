import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import type { PGlite, Transaction } from '@electric-sql/pglite';

interface SqlFile {
  path: string;
  sql: string;
}

/**
 * The `.sql` files of some folders. In `tables/`, write a function only if an index, a constraint
 * or a default value needs it: it can't be edited there.
 */
export interface Schema {
  /** From `tables/`, by number. Each runs once. */
  tables: SqlFile[];
  /**
   * All others: functions, policies, triggers and views. Created again whenever one has changed.
   */
  rules: SqlFile[];
}

const numberOf = ({ path }: SqlFile) => Number.parseInt(basename(path), 10);

const readSql = (path: string): SqlFile => ({ path, sql: readFileSync(path, 'utf8') });

const clearFile = readSql(join(__dirname, 'clear.sql'));
const completeFile = readSql(join(__dirname, 'complete.sql'));

/**
 * Statements that don't belong in `tables/`, as their result is dropped whenever the rules change.
 */
const ruleStatement =
  /^\s*(create (policy|trigger|view|publication)|grant|revoke|alter publication|alter table .* row level security)\b.*/im;

export function readSchema(folders: string[]): Schema {
  const files = folders.flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((name) => name.endsWith('.sql'))
      .sort()
      .map((name) => readSql(join(folder, name))),
  );
  const isTable = ({ path }: SqlFile) => basename(dirname(path)) === 'tables';
  const tables = files.filter(isTable);
  tables.sort((one, other) => numberOf(one) - numberOf(other));
  for (const [index, file] of tables.entries()) {
    const before = tables[index - 1];
    if (!numberOf(file)) throw new Error(`The name of ${file.path} has to begin with a number.`);
    if (before && numberOf(before) === numberOf(file)) {
      throw new Error(`${before.path} and ${file.path} have the same number: give one the next.`);
    }
    const rule = ruleStatement.exec(file.sql)?.[0].trim();
    if (rule) throw new Error(`Move "${rule}" out of tables/, beside ${file.path}.`);
  }
  return { tables, rules: files.filter((file) => !isTable(file)) };
}

/** Creates the schema, or updates existing data to it, with the same result. */
export async function applySchema(postgres: PGlite, { tables, rules }: Schema): Promise<void> {
  const applied = await readApplied(postgres, tables);
  const missing = tables.filter((file) => !applied.has(keyOf(file)));
  for (const file of tables) {
    const known = applied.get(keyOf(file));
    if (known && known !== digestOf([file])) {
      throw new Error(
        `${file.path} was changed after it ran on this data. ` +
          'Put the change into a file with a new number, or start with --fresh to lose the data.',
      );
    }
  }
  const rulesChecksum = digestOf([clearFile, ...rules, completeFile]);
  if (!missing.length && applied.get('rules') === rulesChecksum) return;
  await postgres.transaction(async (transaction) => {
    // Functions may refer to later ones. complete.sql checks them all.
    await transaction.exec('set local check_function_bodies = off');
    if (applied.size) await run(transaction, clearFile);
    for (const file of missing) {
      await run(transaction, file);
      await remember(transaction, keyOf(file), digestOf([file]));
    }
    await run(transaction, clearFile);
    await runInAnyOrder(transaction, rules);
    await run(transaction, completeFile);
    await remember(transaction, 'rules', rulesChecksum);
  });
}

const keyOf = (file: SqlFile) => String(numberOf(file));

/** The same after changes of comments and white space only. */
function digestOf(files: SqlFile[]): string {
  const hash = createHash('sha256');
  for (const { sql } of files) hash.update(sql.replace(/--.*/g, '').replace(/\s+/g, ' '));
  return hash.digest('hex');
}

/** Tells one schema from another. */
export const checksumOf = ({ tables, rules }: Schema) =>
  digestOf([...tables, clearFile, ...rules, completeFile]);

const remember = (transaction: Transaction, name: string, checksum: string) =>
  transaction.query(
    `insert into migrations.applied values ($1, $2)
     on conflict (name) do update set checksum = excluded.checksum`,
    [name, checksum],
  );

/** Data from before the files were numbered has all tables up to this one. */
const lastUnnumbered = 21;

/** The checksums of what has run on this data: by number for tables, `rules` for all others. */
async function readApplied(postgres: PGlite, tables: SqlFile[]): Promise<Map<string, string>> {
  await postgres.exec(`
    create schema if not exists migrations;
    create table if not exists migrations.applied (name text primary key, checksum text not null);
  `);
  const { rows } = await postgres.query<{ name: string; checksum: string }>(
    'select name, checksum from migrations.applied',
  );
  if (!rows.some(({ name }) => name.endsWith('.sql'))) {
    return new Map(rows.map(({ name, checksum }) => [name, checksum]));
  }
  const held = tables.filter((file) => numberOf(file) <= lastUnnumbered);
  await postgres.transaction(async (transaction) => {
    await transaction.exec('delete from migrations.applied');
    for (const file of held) await remember(transaction, keyOf(file), digestOf([file]));
  });
  return new Map(held.map((file) => [keyOf(file), digestOf([file])]));
}

async function run(transaction: Transaction, { path, sql }: SqlFile): Promise<void> {
  try {
    await transaction.exec(sql);
  } catch (error) {
    const { message, position } = error as Error & { position?: string };
    const line = position && sql.slice(0, Number(position)).split('\n').length;
    throw new Error(`${path}${line ? `:${line}` : ''}: ${message}`, { cause: error });
  }
}

/**
 * Policies may need functions of later files, so files that fail are tried again after the others.
 */
async function runInAnyOrder(transaction: Transaction, files: SqlFile[]): Promise<void> {
  const waiting: SqlFile[] = [];
  let firstError: unknown;
  for (const file of files) {
    await transaction.exec('savepoint file');
    try {
      await run(transaction, file);
    } catch (error) {
      firstError ??= error;
      waiting.push(file);
      await transaction.exec('rollback to savepoint file');
    }
  }
  if (waiting.length === files.length) throw firstError;
  if (waiting.length) await runInAnyOrder(transaction, waiting);
}
