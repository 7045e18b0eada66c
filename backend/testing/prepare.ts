import { prepareDatabase } from '../hosted/preparedDatabase';
import { readSchema } from '../hosted/schema/schema';
import { testsSql } from '../sqlFolders';

/** Runs once before the workers start, or each would create its own database. */
export default async function prepare(): Promise<void> {
  await prepareDatabase(readSchema(testsSql));
}
