/*
 * Lists people for the development page and lets it change who is on the staff. The rows come from
 * a left join of people and staff, so a person without a staff row still appears, with roles of
 * null, and that null decides which buttons the row offers. The buttons lead to the panel's
 * actions, which write to the same staff table that the list reads.
 */
import { ADMIN_ROLES } from '../../../contract/staffRoles';
import { type Backend, type DevPanel, type DevRow, perUser, Refusal } from '../area';

interface StaffRow {
  id: string;
  name: string;
  roles: string[] | null;
}

async function listPeople({ database }: Backend): Promise<DevRow[]> {
  // Staff come first, since false sorts before true in Postgres, then the newest accounts.
  const rows = await database.query<StaffRow>(
    `select person.id, person.display_name as name, staff.commander_roles as roles
     from ov_users person left join commander_users staff on staff.uid = person.id::text
     order by staff.uid is null, person.created_at desc limit 100`,
  );
  return rows.map(({ id, name, roles }) => ({
    key: id,
    title: name || 'Without a name',
    details: roles ? roles.join(', ') : 'not on the staff',
    actions: {
      ...(!roles && { appoint: 'Appoint as chief' }),
      setRoles: { label: 'Set roles…', asks: 'Roles', example: 'finance_admin, auditor' },
      ...(roles && { dismiss: 'Dismiss' }),
    },
  }));
}

const isRole = (name: string) => ADMIN_ROLES.some(({ id }) => id === name);

async function setRoles({ database }: Backend, userId: string, text: string): Promise<void> {
  const roles = text.split(',').map((name) => name.trim());
  // One unknown name refuses the whole list before anything is written. “finance_admin, auditor”
  // becomes two trimmed names, while a trailing comma leaves an empty name that has to pass too.
  if (!roles.every(isRole)) {
    const known = ADMIN_ROLES.map(({ id }) => id).join(', ');
    throw new Refusal(400, 'unknown_role', `The roles are: ${known}.`);
  }
  // For somebody already on the staff only the two role columns change; the statuses and enabled
  // flags stay as they were.
  await database.query(
    `insert into commander_users (uid, command_center_enabled, commander_enabled,
       admin_status, commander_status, admin_roles, commander_roles)
     values ($1, true, true, 'approved', 'approved', $2, $2)
     on conflict (uid) do update
     set admin_roles = excluded.admin_roles, commander_roles = excluded.commander_roles`,
    [userId, JSON.stringify(roles)],
  );
}

export const staffPanel: DevPanel = {
  id: 'staff',
  title: 'Staff',
  hint: 'Appoint the first chief of the staff, who appoints the others in the app, or set roles here.',
  rows: listPeople,
  actions: {
    appoint: perUser(
      `insert into commander_users (uid, command_center_enabled, commander_enabled,
         commander_level, admin_status, commander_status, admin_roles, commander_roles)
       values ($1, true, true, 'super_commander', 'approved', 'approved',
         '["super_admin"]', '["super_admin", "super_commander"]')
       on conflict do nothing`,
    ),
    setRoles,
    dismiss: perUser('delete from commander_users where uid = $1'),
  },
};
