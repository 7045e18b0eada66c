import { randomBytes } from 'node:crypto';

import { type Database, serviceRole } from '../../hosted/database';
import { Refusal } from '../refusal';

export interface Session {
  id: string;
  token: string;
  userId: string;
  expiresAt: string;
}

interface StoredSession {
  id: string;
  userId: string;
  expiresAt: string;
  isEnded: boolean;
  isExpired: boolean;
  isDeviceRevoked: boolean;
  /** A sign-in on another phone has ended it, and the account is still open there. */
  isOpenElsewhere: boolean;
}

export const isoTime = (column: string) => `to_json(${column} at time zone 'UTC') #>> '{}' || 'Z'`;

/** Whatever opens or ends somebody's sessions begins with this, or one would miss the other's. */
export const lockPerson = 'select from ov_users where id = $1 for no key update';

export type SignInMethod = 'phone_code' | 'access_key';

/**
 * Signs a person in on a phone. This also lifts a revocation, but ends the phone's old sessions.
 */
export async function openSession(
  database: Database,
  userId: string,
  device: { deviceId: string; context?: object } = { deviceId: '' },
  method?: SignInMethod,
): Promise<Session> {
  const token = randomBytes(32).toString('hex');
  const { deviceId } = device;
  const session = await database.as(serviceRole, async ({ query }) => {
    // Two phones may sign in at the same time: the later one ends the other's session.
    await query(lockPerson, [userId]);
    if (deviceId) {
      await query(
        `with lost as (
           update ov_sessions set ended_at = now()
           where ended_at is null and (user_id, device_id) in (
             select user_id, device_id from ov_devices
             where user_id = $1 and device_id = $2 and revoked_at is not null
           )
         )
         insert into ov_devices (user_id, device_id, context) values ($1, $2, $3)
         on conflict (user_id, device_id) do update
         set context = excluded.context, revoked_at = null, updated_at = now()`,
        [userId, deviceId, device.context ?? {}],
      );
      // An account has one phone, one tablet and so on: the former one may be lost.
      await query(
        `with former as (
           update ov_devices device set push_token = null
           from ov_devices present
           where present.user_id = $1 and present.device_id = $2
             and device.user_id = $1 and device.device_id <> $2
             and device_class(device) = device_class(present)
           returning device.device_id
         )
         update ov_sessions set ended_at = now()
         where ended_at is null and user_id = $1 and device_id in (select device_id from former)`,
        [userId, deviceId],
      );
    }
    const { rows } = await query<{ id: string; expiresAt: string }>(
      `insert into ov_sessions (token_hash, user_id, device_id, auth_method)
       values (token_hash($1), $2, nullif($3, ''), $4)
       returning id, ${isoTime('expires_at')} as "expiresAt"`,
      [token, userId, deviceId, method ?? null],
    );
    return rows[0];
  });
  if (!session) throw new Error('The session could not be stored.');
  return { ...session, token, userId };
}

/** Signs the person out on the session's phone, with all earlier sessions there. */
export async function closeSession(database: Database, { id, userId }: Session): Promise<void> {
  await database.as(serviceRole, async ({ query }) => {
    await query(lockPerson, [userId]);
    await query(
      `with mine as (
         select user_id, device_id from ov_sessions where id = $1
       ), silenced as (
         update ov_devices set push_token = null where (user_id, device_id) in (select * from mine)
       )
       update ov_sessions session set ended_at = now() from mine
       where ended_at is null and session.user_id = mine.user_id
         and (id = $1 or session.device_id = mine.device_id)`,
      [id],
    );
  });
}

const refusals = {
  missing: ['AST_MISSING', 'Sign in to go on.'],
  unknown: ['AST_INVALID', 'This session is not known. Sign in again.'],
  deviceRevoked: ['DEVICE_REVOKED', 'Access from this device was revoked.'],
  ended: ['AST_REVOKED', 'This session was ended. Sign in again.'],
  expired: ['AST_EXPIRED', 'This session has expired. Sign in again.'],
} as const;

/** Finds the session of a request by its bearer token, or refuses with the reason. */
export async function readSession(
  database: Database,
  authorization: string | undefined,
): Promise<Session> {
  const token = /^Bearer (.+)$/.exec(authorization ?? '')?.[1]?.trim();
  if (!token) throw refuse('missing');
  const [stored] = await database.query<StoredSession>(
    `select session.id, session.user_id as "userId",
       ${isoTime('session.expires_at')} as "expiresAt",
       session.ended_at is not null as "isEnded",
       session.expires_at <= now() as "isExpired",
       device.revoked_at is not null as "isDeviceRevoked",
       exists (
         select from ov_sessions successor join ov_sessions present using (user_id, device_id)
         where successor.user_id = session.user_id
           and successor.device_id <> session.device_id
           and successor.created_at = session.ended_at
           and present.ended_at is null
           and present.expires_at > now()
       ) as "isOpenElsewhere"
     from ov_sessions session left join ov_devices device using (user_id, device_id)
     where session.token_hash = token_hash($1)`,
    [token],
  );
  if (!stored) throw refuse('unknown');
  if (stored.isDeviceRevoked) throw refuse('deviceRevoked');
  const { isOpenElsewhere } = stored;
  if (stored.isEnded) throw refuse('ended', { isOpenElsewhere });
  if (stored.isExpired) throw refuse('expired');
  const { id, userId, expiresAt } = stored;
  return { id, userId, expiresAt, token };
}

export function refuse(reason: keyof typeof refusals, details?: object): Refusal {
  const [code, message] = refusals[reason];
  return new Refusal(401, code, message, details);
}
