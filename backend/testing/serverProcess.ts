import { areas } from '../areas';
import { openTemporaryData } from '../dataDirectory';
import { testsSql } from '../productSql';
import { startServer } from '../server';
import { conformance } from './conformance/conformance';

/** Run by `startOwnServer`. Sends its addresses, and ends with the process that started it. */
async function main(): Promise<void> {
  const data = await openTemporaryData(process.env.TEST_DATABASE);
  process.once('disconnect', () => void data.release().finally(() => process.exit()));
  const { address } = await startServer({
    areas: [...areas, conformance],
    port: 0,
    data,
    sql: testsSql,
  });
  process.send?.({ address, database: data.database });
}

void main();
