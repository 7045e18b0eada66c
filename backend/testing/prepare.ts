import { openTemporaryData } from '../dataDirectory';
import { Database } from '../hosted/database';
import { readSchema } from '../hosted/schema/schema';
import { testsSql } from '../sqlFolders';

/** Runs once before the workers start: their databases are copies of this one. */
export default async function prepare(): Promise<void> {
  const { database } = await openTemporaryData();
  await (await Database.open(database, readSchema(testsSql))).close();
  process.env.TEST_DATABASE = database;
}
