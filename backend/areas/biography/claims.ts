/*
 * Reads claims through the database function claims_shown_to, which gets both viewer and owner,
 * and takes user_id out of each before it goes further.
 */
import type { MirelClaim } from '../../../contract/biography/records';
import type { Database } from '../../hosted/database';

/** The owner gets all. Oldest first. */
export async function claimsShownTo(
  database: Database,
  viewer: string,
  owner: string,
): Promise<MirelClaim[]> {
  const rows = await database.query<{ claim: MirelClaim }>(
    "select to_jsonb(claim) - 'user_id' as claim from claims_shown_to($1, $2) claim",
    [viewer, owner],
  );
  return rows.map(({ claim }) => claim);
}
