import type { Backend, DevPanel, DevRow } from '../area';

interface StaffRow {
  id: string;
  name: string;
  level: string | null;
}

async function listPeople({ database }: Backend): Promise<DevRow[]> {
  const rows = await database.query<StaffRow>(
    `select person.id, person.display_name as name, staff.commander_level as level
     from ov_users person left join commander_users staff on staff.uid = person.id::text
     order by staff.uid is null, person.created_at desc limit 100`,
  );
  return rows.map(({ id, name, level }) => ({
    key: id,
    title: name || 'Without a name',
    details: level ?? 'not on the staff',
    actions: level ? undefined : { appoint: 'Appoint as chief' },
  }));
}

export const staffPanel: DevPanel = {
  id: 'staff',
  title: 'Staff',
  hint: 'Appoint the first chief of the staff, who appoints the others in the app.',
  rows: listPeople,
  actions: {
    appoint: ({ database }, userId) =>
      database.query(
        `insert into commander_users (uid, command_center_enabled, commander_enabled,
           commander_level, admin_status, commander_status, admin_roles, commander_roles)
         values ($1, true, true, 'super_commander', 'approved', 'approved',
           '["super_admin"]', '["super_commander"]')
         on conflict do nothing`,
        [userId],
      ),
  },
};
