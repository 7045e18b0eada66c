/*
 * Answers staff who look up a person's devices, sessions, usage and diagnostics, and lets some of
 * them revoke a device. The four lists go through one helper that checks the reader's role before
 * it runs a query from the end of the file. Revoking has a check of its own, which depends on
 * whether the device belongs to somebody on the staff. The column names in the queries are the
 * field names that the app receives.
 */
import { type AdminRole, deskDeciders, deskReaders } from '../../../contract/staffRoles';
import {
  type AreaDuration,
  type DiagnosticRecord,
  revokeUserDevice,
  type UsageSession,
  type UserDevice,
  type UserSession,
  userDevices,
  userDiagnostics,
  userSessions,
  userUsage,
} from '../../../contract/userLookup';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';
import { hasRole, requireRole } from './requireRole';

/** What staff see of a person's devices, sessions and use of the app. */
export function answerUserLookup(answer: Answer, { database }: Backend): void {
  /** Who may sign this person out. Staff could lock out their chiefs. */
  async function revokersOf(userId: string): Promise<readonly AdminRole[]> {
    const sql = `select from commander_users where uid = $1 and commander_status = 'approved'`;
    // A `select` without columns still returns an empty row for each match, so counting rows is
    // enough.
    const isOnStaff = (await database.query(sql, [userId])).length > 0;
    return deskDeciders[isOnStaff ? 'staffDevices' : 'devices'];
  }

  // The role is checked on each call before anything is read, so an answer made of two lists
  // checks twice. `Row` is only the caller's word: nothing compares it with the columns of the
  // query.
  const listOf = async <Row>(me: string, userId: string, sql: string): Promise<Row[]> => {
    await requireRole(database, me, ...deskReaders.people);
    return database.query<Row>(sql, [userId]);
  };

  answer(userDevices, async ({ id }, { me }) => {
    const devices = await listOf<Omit<UserDevice, 'can_revoke'>>(me, id, devicesSql);
    // Reading and revoking need different roles, so this asks instead of refusing: a reader who
    // may not revoke still gets the list. The answer depends on the person and is the same for all
    // their devices.
    const can_revoke = await hasRole(database, me, await revokersOf(id));
    return { devices: devices.map((device) => ({ ...device, can_revoke })) };
  });

  answer(userSessions, async ({ id }, { me }) => ({
    sessions: await listOf<UserSession>(me, id, sessionsSql),
  }));

  answer(userUsage, async ({ id }, { me }) => ({
    usageSessions: await listOf<UsageSession>(me, id, usageSql),
    areaDurationBreakdown: await listOf<AreaDuration>(me, id, areasSql),
  }));

  answer(userDiagnostics, async ({ id }, { me }) => ({
    diagnostics: await listOf<DiagnosticRecord>(me, id, diagnosticsSql),
  }));

  answer(revokeUserDevice, async ({ id, deviceId }, { me }) => {
    // Checked afresh, whatever can_revoke said when the list was loaded.
    await requireRole(database, me, ...(await revokersOf(id)));
    // Revoking and recording are one statement, so neither happens without the other. The record
    // is made only for a row that the update returned: a second attempt finds revoked_at set, gets
    // no row and ends in the 404 below.
    const [revoked] = await database.query(
      `with revoked as (
         update ov_devices set revoked_at = now(), push_token = null
         where user_id = $1 and device_id = $2 and revoked_at is null returning device_id
       )
       select note_decision($3, 'user_device_revoked', 'user_device', device_id) from revoked`,
      [id, deviceId, me],
    );
    if (!revoked) throw new Refusal(404, 'no_device', 'This device is not active any more.');
  });
}

/**
 * A device is active only if it isn't revoked and has a session that has neither ended nor
 * expired. `greatest` skips nulls in Postgres, so a device without any recorded usage falls back
 * to updated_at.
 */
const devicesSql = `
  select device_id, device_class(device) as device_class,
    revoked_at is null and exists (
      select from ov_sessions session
      where (session.user_id, session.device_id) = (device.user_id, device.device_id)
        and ended_at is null and expires_at > now()
    ) as is_active,
    greatest(
      updated_at,
      (select max(seen_at) from ov_usage_sessions usage
       where (usage.user_id, usage.device_id) = (device.user_id, device.device_id))
    ) as last_seen_at,
    context ->> 'deviceName' as device_name, context ->> 'manufacturer' as manufacturer,
    context ->> 'model' as model, context ->> 'platform' as platform,
    context ->> 'osVersion' as os_version, context ->> 'appVersion' as app_version,
    context ->> 'appBuild' as app_build
  from ov_devices device where user_id = $1
  order by last_seen_at desc`;

/**
 * The left join keeps sessions that have no device row; their device fields are null. A session
 * that hasn't ended itself shows the time its device was revoked, if it was.
 */
const sessionsSql = `
  select session.id, session.device_id, context ->> 'deviceName' as device_name,
    lower(context ->> 'deviceClass') as device_class,
    replace(auth_method, '_', ' ') as auth_method, session.created_at, expires_at,
    coalesce(ended_at, revoked_at) as revoked_at
  from ov_sessions session left join ov_devices device using (user_id, device_id)
  where user_id = $1
  order by session.created_at desc`;

/**
 * Inside the expression closed_at is the table's column, not the output of the same name. A
 * session opened at 10:00, last seen at 10:05 and never closed counts 300 seconds.
 */
const usageSql = `
  select id, device_id, opened_at, end_of_usage(usage) as closed_at, close_reason,
    extract(epoch from coalesce(closed_at, seen_at) - opened_at)::int as total_duration_seconds,
    network ->> 'connectionType' as connection_type, network ->> 'networkType' as network_type,
    network ->> 'carrier' as carrier, network ->> 'isp' as isp,
    -- Nothing here knows where an address is.
    null as usage_city, null as usage_region, null as usage_country
  from ov_usage_sessions usage where user_id = $1
  order by opened_at desc`;

/**
 * A visit lasts until the next area is entered in the same session; the last one runs until the
 * session was closed or, failing that, last seen. Entering one area at 10:00 and another at 10:02,
 * then closing at 10:05, gives 120 and 180 seconds. The partition keeps a later session from
 * ending a visit of an earlier one.
 */
const areasSql = `
  with visits as (
    select area, entered_at, coalesce(
      lead(entered_at) over (partition by usage_session_id order by entered_at),
      closed_at,
      seen_at
    ) as left_at
    from ov_usage_areas join ov_usage_sessions session on session.id = usage_session_id
    where user_id = $1
  )
  select area, sum(extract(epoch from left_at - entered_at))::int as duration_seconds
  from visits group by area order by duration_seconds desc`;

/**
 * The order names the table's own id because the output `id` is text, and as text '9' would sort
 * above '10'. The limit thus keeps the 100 highest ids.
 */
const diagnosticsSql = `
  select id::text, device_id, event ->> 'severity' as severity, event ->> 'eventType' as event_type,
    event ->> 'errorName' as error_name, event ->> 'errorCode' as error_code,
    event ->> 'message' as sanitized_message, event ->> 'area' as area,
    event ->> 'screen' as screen, event ->> 'appVersion' as app_version,
    event ->> 'appBuild' as app_build, event ->> 'platform' as platform,
    event ->> 'osVersion' as os_version, event ->> 'occurredAt' as occurred_at
  from ov_diagnostic_events where user_id = $1
  order by ov_diagnostic_events.id desc limit 100`;
