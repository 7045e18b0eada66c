import { escapeLiteral } from 'pg';

import { withClient } from '../hosted/databases';
import type { Person } from './server';

interface Statement {
  /** Whose phone asks. Without one it is the server itself. */
  by?: Person;
  sql: string;
  values?: unknown[];
}

/**
 * Runs the statement in a transaction that ends only when the other request waits for it, or has gone
 * past it. Returns what became of the request.
 */
export function crossing<Result>(
  { by, sql, values }: Statement,
  ask: () => PromiseLike<Result>,
): Promise<PromiseSettledResult<Result>> {
  const address = process.env.TEST_SERVER_DATABASE;
  if (!address) throw new Error('The local server has not been started for this test.');
  return withClient(address, async (client) => {
    await client.query('begin');
    if (by) {
      const headers = escapeLiteral(JSON.stringify({ 'x-orvanta-session': by.token }));
      await client.query(`set local role anon; set local request.headers = ${headers}`);
    }
    await client.query(sql, values);
    let isAnswered = false;
    const asked = Promise.allSettled([ask()]).finally(() => {
      isAnswered = true;
    });
    const waiting =
      'select from pg_stat_activity where pg_backend_pid() = any (pg_blocking_pids(pid))';
    while (!isAnswered && !(await client.query(waiting)).rowCount);
    await client.query('commit');
    const [answer] = await asked;
    return answer;
  });
}
