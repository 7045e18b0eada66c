import type { Backend } from '../../area';
import { addRows } from './addRows';

const devices = [
  { deviceName: 'Chrome on Windows', ipAddress: '105.112.34.18' },
  { deviceName: 'Safari on iPad', ipAddress: '197.210.77.203' },
];

/** Everybody on the staff tries to log in to the web console, from two devices. */
export async function addLogins({ database }: Backend) {
  const staff = await database.query<{ staffUid: string; email: string }>(
    `select staff.uid as "staffUid",
       lower(replace(display_name, ' ', '.')) || '@orvanta.example' as email
     from commander_users staff join ov_users person on person.id::text = staff.uid`,
  );
  const rows = staff.flatMap((person) => devices.map((device) => ({ ...person, ...device })));
  if (rows.length) await addRows(database, 'admin_login_requests', rows);
}
