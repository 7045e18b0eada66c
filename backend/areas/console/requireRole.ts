import type { AdminRole } from '../../../contract/staffRoles';
import type { Database } from '../../hosted/database';
import { Refusal } from '../area';

/** Refuses everybody who has none of these roles on the staff. */
export async function requireRole(
  database: Database,
  userId: string,
  ...roles: AdminRole[]
): Promise<void> {
  const [answer] = await database.query<{ may: boolean }>(
    'select staff_member_has_role($1, variadic $2) as may',
    [userId, roles],
  );
  if (!answer?.may) throw new Refusal(403, 'not_your_role', 'Your role does not allow this.');
}
