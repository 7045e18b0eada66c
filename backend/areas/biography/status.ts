import type { Database } from '../../hosted/database';

/** "stale" if the facts or permissions behind the approved biography have changed since. */
type MirelStatus = 'complete' | 'incomplete' | 'stale' | 'revoked';

/** Whether somebody has an approved biography. */
export async function mirelStatus(database: Database, userId: string): Promise<MirelStatus> {
  const [found] = await database.query<{ status: MirelStatus }>(
    'select mirel_status($1) as status',
    [userId],
  );
  return found?.status ?? 'incomplete';
}
