import { prepareDatabase } from '../hosted/preparedDatabase';
import { readSchema } from '../hosted/schema/schema';
import { testsSql } from '../sqlFolders';

/** Before the workers start: each would make a database of its own. */
export default async function prepare(): Promise<void> {
  await prepareDatabase(readSchema(testsSql));
}
