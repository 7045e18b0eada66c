import { uncheckedPath } from './api';

interface Wanted {
  id: string;
}

/** A phone or browser that holds the account, or did. Times are ISO texts. */
export interface UserDevice {
  device_id: string;
  device_class: string;
  is_active: boolean;
  last_seen_at: string | null;
  device_name: string | null;
  manufacturer: string | null;
  model: string | null;
  platform: string | null;
  os_version: string | null;
  app_version: string | null;
  app_build: string | null;
}

export interface UserSession {
  id: string;
  device_id: string | null;
  device_name: string | null;
  device_class: string | null;
  auth_method: string | null;
  created_at: string;
  expires_at: string;
  revoked_at: string | null;
}

export interface UsageSession {
  id: string;
  device_id: string | null;
  opened_at: string;
  /** Null while the app is open. */
  closed_at: string | null;
  total_duration_seconds: number;
  close_reason: string | null;
  connection_type: string | null;
  network_type: string | null;
  carrier: string | null;
  isp: string | null;
  usage_city: string | null;
  usage_region: string | null;
  usage_country: string | null;
}

export interface AreaDuration {
  area: string;
  duration_seconds: number;
}

export interface DiagnosticRecord {
  id: string;
  device_id: string | null;
  severity: string;
  event_type: string;
  error_name: string;
  error_code: string;
  sanitized_message: string;
  area: string;
  screen: string;
  app_version: string | null;
  app_build: string | null;
  platform: string;
  os_version: string;
  occurred_at: string;
}

const user = '/command-center/users/:id';

export const userDevices = uncheckedPath<Wanted, { devices: UserDevice[] }>(
  'GET',
  `${user}/devices`,
);
export const userSessions = uncheckedPath<Wanted, { sessions: UserSession[] }>(
  'GET',
  `${user}/sessions`,
);
export const userUsage = uncheckedPath<
  Wanted,
  { usageSessions: UsageSession[]; areaDurationBreakdown: AreaDuration[] }
>('GET', `${user}/usage`);
export const userDiagnostics = uncheckedPath<Wanted, { diagnostics: DiagnosticRecord[] }>(
  'GET',
  `${user}/diagnostics`,
);
export const revokeUserDevice = uncheckedPath<Wanted & { deviceId: string }>(
  'POST',
  `${user}/devices/:deviceId/revoke`,
);
