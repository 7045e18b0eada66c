/*
 * Lets staff look up one account: its devices, sign-in sessions, usage and error records, each
 * read by its own path, and one path to revoke a device. The decoders check every reply, and a
 * single row that doesn't fit makes the whole list fail. Fields that aren't named here are
 * dropped, so a new column has to be added before the app sees it.
 */
import { array, boolean, type DecoderType, nullable, number, object, string, uuid } from 'decoders';

import { apiPath } from './api';

/** A phone or browser that holds the account, or did. Times are ISO texts. */
const userDevice = object({
  device_id: string,
  device_class: string,
  is_active: boolean,
  /** By whoever asks. */
  can_revoke: boolean,
  last_seen_at: nullable(string),
  device_name: nullable(string),
  manufacturer: nullable(string),
  model: nullable(string),
  platform: nullable(string),
  os_version: nullable(string),
  app_version: nullable(string),
  app_build: nullable(string),
});
export type UserDevice = DecoderType<typeof userDevice>;

/**
 * Nothing here says outright whether a session still holds. It takes both times: one with
 * `revoked_at` null has still ended once `expires_at` has passed.
 */
const userSession = object({
  id: string,
  device_id: nullable(string),
  device_name: nullable(string),
  device_class: nullable(string),
  auth_method: nullable(string),
  created_at: string,
  expires_at: string,
  revoked_at: nullable(string),
});
export type UserSession = DecoderType<typeof userSession>;

/**
 * `device_id` can be null, so not every row can be matched with an entry of `userDevices`.
 */
const usageSession = object({
  id: string,
  device_id: nullable(string),
  opened_at: string,
  /** Null while the app is open. */
  closed_at: nullable(string),
  total_duration_seconds: number,
  close_reason: nullable(string),
  connection_type: nullable(string),
  network_type: nullable(string),
  carrier: nullable(string),
  isp: nullable(string),
  usage_city: nullable(string),
  usage_region: nullable(string),
  usage_country: nullable(string),
});
export type UsageSession = DecoderType<typeof usageSession>;

/**
 * Names neither session nor device, so the seconds can't be split among the rows of
 * `usageSessions`.
 */
const areaDuration = object({
  area: string,
  duration_seconds: number,
});
export type AreaDuration = DecoderType<typeof areaDuration>;

const diagnosticRecord = object({
  id: string,
  device_id: nullable(string),
  severity: string,
  event_type: string,
  error_name: string,
  error_code: string,
  sanitized_message: string,
  area: string,
  screen: string,
  app_version: nullable(string),
  app_build: nullable(string),
  platform: string,
  os_version: string,
  occurred_at: string,
});
export type DiagnosticRecord = DecoderType<typeof diagnosticRecord>;

const user = '/command-center/users/:id';
/**
 * Shared by the four reading paths; its `id` fills the `:id` of `user`. The account must be a
 * UUID, while device ids are any text.
 */
const request = { id: uuid };

export const userDevices = apiPath(`GET ${user}/devices`, {
  request,
  reply: { devices: array(userDevice) },
});
export const userSessions = apiPath(`GET ${user}/sessions`, {
  request,
  reply: { sessions: array(userSession) },
});
export const userUsage = apiPath(`GET ${user}/usage`, {
  request,
  reply: { usageSessions: array(usageSession), areaDurationBreakdown: array(areaDuration) },
});
export const userDiagnostics = apiPath(`GET ${user}/diagnostics`, {
  request,
  reply: { diagnostics: array(diagnosticRecord) },
});
/**
 * Has its own request, as the path names a device besides the account. `can_revoke` in the reply
 * of `userDevices` tells whether the person asking may do this.
 */
export const revokeUserDevice = apiPath(`POST ${user}/devices/:deviceId/revoke`, {
  request: { id: uuid, deviceId: string },
});
