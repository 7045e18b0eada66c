import { cpSync, existsSync, mkdirSync, readdirSync, renameSync, rmSync, statSync } from 'node:fs';
import { join } from 'node:path';

import { devDependencies } from '../../package.json';
import { openPostgres } from './postgres';
import { checksumOf, type Schema } from './schema/schema';

const folder = join(__dirname, '../../node_modules/.cache/orvanta-databases');
const maxKept = 4;
/** Begins the names of databases that some process is still creating. */
const unfinishedMark = 'unfinished-';

/**
 * Creating a database takes many seconds, so one is cached for each schema. Returns its directory, to
 * be copied.
 */
export async function prepareDatabase(schema: Schema): Promise<string> {
  const version = devDependencies['@electric-sql/pglite'];
  const name = `${version}-${checksumOf(schema)}`;
  const prepared = join(folder, name);
  if (existsSync(prepared)) return prepared;
  mkdirSync(folder, { recursive: true });
  const unfinished = join(folder, `${unfinishedMark}${name}-${process.pid}`);
  const postgres = await openPostgres(unfinished, schema);
  await postgres.close();
  try {
    renameSync(unfinished, prepared);
  } catch (error) {
    // Another process was faster.
    rmSync(unfinished, { recursive: true });
    if (!existsSync(prepared)) throw error;
  }
  removeOldest();
  return prepared;
}

function removeOldest(): void {
  // Another process may be removing the same ones.
  const changedAt = (path: string) => statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0;
  const finished = readdirSync(folder).filter((name) => !name.startsWith(unfinishedMark));
  const paths = finished.map((name) => join(folder, name));
  paths.sort((one, other) => changedAt(other) - changedAt(one));
  for (const path of paths.slice(maxKept)) rmSync(path, { recursive: true, force: true });
}

export async function createDatabase(directory: string, schema: Schema): Promise<void> {
  const prepared = await prepareDatabase(schema);
  // Renamed at the end, so that an interrupted copy is never opened.
  const unfinished = `${directory}-unfinished`;
  cpSync(prepared, unfinished, { recursive: true });
  renameSync(unfinished, directory);
}
