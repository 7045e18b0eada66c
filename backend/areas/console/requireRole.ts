/*
 * Asks the database whether a person holds one of several staff roles. hasRole gives the answer to
 * callers that want to choose by it, and requireRole turns a no into a 403.
 */
import type { AdminRole } from '../../../contract/staffRoles';
import type { Database } from '../../hosted/database';
import { Refusal } from '../area';

export async function hasRole(
  database: Database,
  userId: string,
  roles: readonly AdminRole[],
): Promise<boolean> {
  const [answer] = await database.query<{ may: boolean }>(
    'select staff_member_has_role($1, variadic $2) as may',
    [userId, roles],
  );
  // Only a real true counts: a missing row or a null means no.
  return answer?.may === true;
}

/** Refuses everybody who has none of these roles on the staff. */
export async function requireRole(
  database: Database,
  userId: string,
  ...roles: readonly AdminRole[]
): Promise<void> {
  if (!(await hasRole(database, userId, roles)))
    throw new Refusal(403, 'not_your_role', 'Your role does not allow this.');
}
