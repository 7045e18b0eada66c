import { createHash } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import type { ClientBase } from 'pg';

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

/** Of folders, or of files that are made here. */
export function readSchema(sources: (string | SqlFile)[]): Schema {
  const files = sources.flatMap((folder) =>
    typeof folder !== 'string'
      ? folder
      : readdirSync(folder, { recursive: true, encoding: 'utf8' })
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

/**
 * Creates the schema, or updates existing data to it, with the same result. Needs a transaction, so
 * that nothing is left half done.
 */
export async function applySchema(client: ClientBase, { tables, rules }: Schema): Promise<void> {
  const applied = await readApplied(client);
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
  // Functions may refer to later ones. complete.sql checks them all.
  await client.query('set local check_function_bodies = off');
  if (applied.size) await run(client, clearFile);
  for (const file of missing) {
    await run(client, file);
    await remember(client, keyOf(file), digestOf([file]));
  }
  await run(client, clearFile);
  await runInAnyOrder(client, rules);
  await run(client, completeFile);
  await remember(client, 'rules', rulesChecksum);
}

const keyOf = (file: SqlFile) => String(numberOf(file));

/** The same after changes of comments and white space only. */
function digestOf(files: SqlFile[]): string {
  const hash = createHash('sha256');
  for (const { sql } of files) hash.update(sql.replace(/--.*/g, '').replace(/\s+/g, ' '));
  return hash.digest('hex');
}

const remember = (client: ClientBase, name: string, checksum: string) =>
  client.query(
    `insert into migrations.applied values ($1, $2)
     on conflict (name) do update set checksum = excluded.checksum`,
    [name, checksum],
  );

/** The checksums of what has run on this data: by number for tables, `rules` for all others. */
async function readApplied(client: ClientBase): Promise<Map<string, string>> {
  // Another server may be starting on the same data.
  await client.query(`
    select pg_advisory_xact_lock(hashtext('migrations'));
    create schema if not exists migrations;
    create table if not exists migrations.applied (name text primary key, checksum text not null);
  `);
  const { rows } = await client.query<{ name: string; checksum: string }>(
    'select name, checksum from migrations.applied',
  );
  return new Map(rows.map(({ name, checksum }) => [name, checksum]));
}

async function run(client: ClientBase, { path, sql }: SqlFile): Promise<void> {
  try {
    await client.query(sql);
  } catch (error) {
    const { message, position } = error as Error & { position?: string };
    const line = position && sql.slice(0, Number(position)).split('\n').length;
    throw new Error(`${path}${line ? `:${line}` : ''}: ${message}`, { cause: error });
  }
}

/**
 * Policies may need functions of later files, so files that fail are tried again after the others.
 */
async function runInAnyOrder(client: ClientBase, files: SqlFile[]): Promise<void> {
  const waiting: SqlFile[] = [];
  let firstError: unknown;
  for (const file of files) {
    await client.query('savepoint file');
    try {
      await run(client, file);
    } catch (error) {
      firstError ??= error;
      waiting.push(file);
      await client.query('rollback to savepoint file');
    }
  }
  if (waiting.length === files.length) throw firstError;
  if (waiting.length) await runInAnyOrder(client, waiting);
}
