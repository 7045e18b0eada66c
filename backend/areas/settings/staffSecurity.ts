/*
 * Tells callers whether they are on the staff, gives staff their current time code, and lists and
 * settles the offers of posts made to them. An approved row in commander_users is what counts as
 * being on the staff, and accepting an offer writes to that table. Each query is bound to the
 * caller's own id, so nobody reads or answers another person's messages.
 */
import {
  answerStaffInvitation,
  listStaffInvitations,
  type StaffInvitationMessage,
  staffStatus,
  staffTimeCode,
} from '../../../contract/staffSecurity';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { timeCodeOf } from './timeCode';

async function isOnStaff({ database }: Backend, userId: string): Promise<boolean> {
  // The select names no columns, since only the number of rows matters.
  const sql = `select from commander_users where uid = $1 and commander_status = 'approved'`;
  return (await database.query(sql, [userId])).length > 0;
}

/** The edge function "cc-staff-security". */
export function answerStaffSecurity(answer: Answer, backend: Backend): void {
  const { database, vault } = backend;

  answer(staffStatus, async (_request, { me }) => ({ eligible: await isOnStaff(backend, me) }));

  answer(staffTimeCode, async (_request, { me }) => {
    if (await isOnStaff(backend, me)) return timeCodeOf(vault, me);
    throw new Refusal(403, 'not_on_staff', 'Only members of the staff have a code.');
  });

  answer(listStaffInvitations, async (_request, { me }) => ({
    messages: await database.query<StaffInvitationMessage>(
      `select id, case when role is null then 'notice' else 'staff_invitation' end as message_type,
         title, body, role, accepted, created_at
       from official_messages where user_id = $1 order by created_at desc limit 100`,
      [me],
    ),
  }));

  /** Who accepts is on the staff at once. The same answer again changes nothing. */
  answer(answerStaffInvitation, async ({ messageId, accepted }, { me }) => {
    // One statement settles the answer and the appointment together, so neither can be stored
    // alone. The update matches only an unanswered offer, and PostgreSQL runs the insert although
    // nothing selects from it. The last select sees the table as it was before the update, so it
    // finds a row only when the same answer had been given earlier.
    const [answered] = await database.query(
      `with answered as (
         update official_messages set accepted = $3
         where id::text = $2 and user_id = $1 and role is not null and accepted is null
         returning role
       ), appointed as (
         insert into commander_users (uid, command_center_enabled, commander_enabled,
           admin_status, commander_status, admin_roles, commander_roles, created_as)
         select $1::text, true, true, 'approved', 'approved', jsonb_build_array(role),
           jsonb_build_array(role), 'posting'
         from answered where $3
         on conflict (uid) do update
         set admin_roles = commander_users.admin_roles || excluded.admin_roles,
           commander_roles = commander_users.commander_roles || excluded.commander_roles
       )
       select from answered
       union all
       select from official_messages where id::text = $2 and user_id = $1 and accepted = $3`,
      [me, messageId, accepted],
    );
    // No row means an unknown message, a notice without a role, or an offer already answered the
    // other way.
    if (!answered) throw new Refusal(409, 'answered', 'This posting is no longer open.');
  });
}
