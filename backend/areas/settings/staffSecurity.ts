import type { StaffInvitationMessage, StaffSecurity } from '../../../contract/staffSecurity';
import type { ActionAnswers } from '../actions';
import { type Backend, Refusal } from '../area';
import { timeCodeOf } from './timeCode';

async function isOnStaff({ database }: Backend, userId: string): Promise<boolean> {
  const sql = `select from commander_users where uid = $1 and commander_status = 'approved'`;
  return (await database.query(sql, [userId])).length > 0;
}

/** The edge function "cc-staff-security". */
export const staffSecurity: ActionAnswers<StaffSecurity> = {
  native_tban_status: async (backend, { me }) => ({ eligible: await isOnStaff(backend, me) }),

  async native_tban_code(backend, { me }) {
    if (await isOnStaff(backend, me)) return timeCodeOf(backend.vault, me);
    throw new Refusal(403, 'not_on_staff', 'Only members of the staff have a code.');
  },

  list_native_staff_invitation_messages: async ({ database }, { me }) => ({
    messages: await database.query<StaffInvitationMessage>(
      `select id, case when role is null then 'notice' else 'staff_invitation' end as message_type,
         title, body, role, accepted, created_at
       from official_messages where user_id = $1 order by created_at desc limit 100`,
      [me],
    ),
  }),

  /** Who accepts is on the staff at once. */
  async answer_native_staff_invitation({ database }, { me, text, fields }) {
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
       select from answered`,
      [me, text('messageId'), fields.accepted === true],
    );
    if (!answered) throw new Refusal(409, 'answered', 'This posting is no longer open.');
    return {};
  },
};
