/*
 * Inserts plain objects by sending them as one JSON array, which Postgres turns into rows of the
 * table's own type, so no value needs a cast here.
 */
import { randomUUID } from 'node:crypto';

import { type Database, quoteName } from '../../../hosted/database';

/** Adds documents as the web console would. All need the same fields. */
export function addRows(database: Database, table: string, rows: object[]): Promise<unknown> {
  const now = new Date().toISOString();
  // The row is spread last, so an id or createdAt of its own replaces the generated one.
  const documents = rows.map((row) => ({ id: randomUUID(), createdAt: now, ...row }));
  // The first document alone decides the columns: a field that only a later one has is dropped,
  // and one that a later one lacks is inserted as null.
  const columns = Object.keys(documents[0] ?? {}).map(quoteName);
  return database.query(
    `insert into ${quoteName(table)} (${columns})
     select ${columns} from jsonb_populate_recordset(null::${quoteName(table)}, $1)`,
    [JSON.stringify(documents)],
  );
}
