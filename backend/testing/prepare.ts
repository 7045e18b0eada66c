import { openTemporaryData } from '../dataDirectory';
import { Database } from '../hosted/database';
import { readSchema } from '../hosted/schema/schema';
import { testsSql } from '../productSql';

declare global {
  var releaseTestData: (() => Promise<void>) | undefined;
}

/** Runs once before the workers start: their databases are copies of this one. */
export default async function prepare(): Promise<void> {
  const { database, release } = await openTemporaryData();
  globalThis.releaseTestData = release;
  await (await Database.open(database, readSchema(testsSql))).close();
  process.env.TEST_DATABASE = database;
}
