import type { Database } from '../../hosted/database';

/** All sides for which the person can read records where no capacity is chosen. */
export async function partiesOf(database: Database, userId: string): Promise<string[]> {
  const owned = await database.query<{ id: string }>(
    'select id from kelbo_businesses where owner_user_id = $1',
    [userId],
  );
  return [
    `personal:${userId}`,
    `professional:${userId}`,
    ...owned.map(({ id }) => `business:${id}`),
  ];
}
