import { randomBytes } from 'node:crypto';

import { type Backend, type DevPanel, perUser } from '../area';
import { openSession } from './session';

interface AccountRow {
  id: string;
  name: string;
  phone: string;
  sessions: number;
  revoked: number;
}

async function listAccounts({ database }: Backend) {
  const accounts = await database.query<AccountRow>(
    `select person.id, person.display_name as name, person.phone,
       (select count(*) from ov_sessions session
        where session.user_id = person.id and ended_at is null and expires_at > now())::int
         as sessions,
       (select count(*) from ov_devices device
        where device.user_id = person.id and revoked_at is not null)::int as revoked
     from ov_users person order by person.created_at desc limit 100`,
  );
  return accounts.map(({ id, name, phone, sessions, revoked }) => ({
    key: id,
    title: name || 'Without a name',
    details: `${phone} · open sessions: ${sessions} · revoked phones: ${revoked} · ${id}`,
    actions: {
      nearExpiry: 'Leave sessions two minutes',
      expire: 'Expire sessions',
      end: 'End sessions',
      revoke: 'Revoke phones',
      allow: 'Allow phones again',
    },
  }));
}

/** Phones with a key renew their session now, or when next opened. */
const leaveMinutes = ({ database }: Backend, userId: string, minutes: string) =>
  database.query(
    `update ov_sessions set expires_at = least(expires_at, now() + make_interval(mins => $2))
     where user_id = $1`,
    [userId, Number(minutes || 2)],
  );

/** Removes the keys as well, so that the phones can't renew the session. */
async function expireForGood(backend: Backend, userId: string) {
  await backend.database.query(
    `delete from ov_renewal_keys using ov_sessions session
     where session.id = session_id and user_id = $1`,
    [userId],
  );
  await leaveMinutes(backend, userId, '0');
}

let lastNumber = 0;

/** Creates a person as if registered on a phone, for tests and to have someone to talk to. */
async function createPerson({ database }: Backend, _key: string, name: string) {
  // Always with ten digits behind the country's.
  const phone = `+234${1e9 + (Date.now() % 9e6) * 1000 + (lastNumber++ % 1000)}`;
  const [person] = await database.query<{ id: string; referralCode: string }>(
    `insert into ov_users (display_name, phone, referral_code, metadata)
     values ($1, $2, upper(encode(gen_random_bytes(4), 'hex')), jsonb_build_object('name', $1::text))
     returning id, referral_code as "referralCode"`,
    [name, phone],
  );
  if (!person) throw new Error('The person could not be stored.');
  const deviceId = randomBytes(16).toString('hex');
  const { token, expiresAt } = await openSession(database, person.id, { deviceId });
  return { ...person, name, phone, token, expiresAt };
}

/** Ends the sessions of the person's latest phone, and opens a new one there. Returns its token. */
async function signInAgain({ database }: Backend, userId: string) {
  const [latest] = await database.query<{ deviceId: string }>(
    `select device_id as "deviceId" from ov_sessions
     where user_id = $1 and device_id is not null order by expires_at desc limit 1`,
    [userId],
  );
  if (!latest) throw new Error('This person has no phone.');
  await database.query(
    'update ov_sessions set ended_at = now() where user_id = $1 and device_id = $2',
    [userId, latest.deviceId],
  );
  return (await openSession(database, userId, latest)).token;
}

/** Opens a session on another device, beside the phone's. Returns its token. */
async function signInOnTablet({ database }: Backend, userId: string) {
  const tablet = { deviceId: randomBytes(16).toString('hex'), context: { deviceClass: 'tablet' } };
  return (await openSession(database, userId, tablet)).token;
}

export const accountsPanel: DevPanel = {
  id: 'accounts',
  title: 'Accounts',
  hint: 'Change what the server thinks of an account, and see how its phone takes it.',
  rows: listAccounts,
  actions: {
    create: createPerson,
    signInAgain,
    signInOnTablet,
    nearExpiry: leaveMinutes,
    expire: expireForGood,
    end: perUser(`update ov_sessions set ended_at = now() where user_id = $1`),
    revoke: perUser(`update ov_devices set revoked_at = now() where user_id = $1`),
    allow: perUser(`update ov_devices set revoked_at = null where user_id = $1`),
  },
};
