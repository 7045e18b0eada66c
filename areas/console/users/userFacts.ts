/*
 * Turns the records that the server keeps of a person into text the console can list. The describe
 * functions are pure: most return a Fact with a label, lines and perhaps a live mark, while
 * describeDevice returns bare lines for a slot. They share joined and localTime, so that a missing
 * value becomes a readable phrase instead of a gap. Nothing here loads or changes data.
 */
import type { UserProfile } from '@/areas/account/profiles/userRecords';
import { formatMoment } from '@/base/dates';
import { firstText } from '@/base/fields';
import type {
  DiagnosticRecord,
  UsageSession,
  UserDevice,
  UserSession,
} from '@/contract/userLookup';

/** One record of a person, as the console lists it. */
export interface Fact {
  label: string;
  lines: string[];
  /**
   * Set for login and usage sessions. Facts about networks, locations and diagnostics leave it
   * out.
   */
  deviceId?: string | null;
  /** Something that goes on now, such as an open session. */
  isLive?: boolean;
}

/** Each of them is a slot for one active device. */
export const deviceClasses = [
  { id: 'phone', label: 'Phone' },
  { id: 'tablet', label: 'Tablet' },
  { id: 'windows', label: 'Windows' },
  { id: 'linux', label: 'Linux' },
  { id: 'macos', label: 'macOS' },
  { id: 'browser', label: 'Browser' },
] as const;

type Text = string | null | undefined;

/**
 * Drops empty parts before joining, so that no separator is left hanging: 'Lagos', null and
 * 'Nigeria' with ', ' give "Lagos, Nigeria". The fallback is used when no part remains.
 */
const joined = (separator: string, fallback: string, ...parts: Text[]) =>
  parts.filter(Boolean).join(separator) || fallback;

const localTime = (time: Text, fallback: string) => formatMoment(time) || fallback;

export const nameOf = (user: UserProfile): string =>
  firstText(user, 'name', 'display_name') || 'Orvanta User';

/** 3725 seconds are "1h 2m 5s". */
export function durationText(total: number): string {
  // NaN and missing values become 0, fractions are cut off, and a negative total cannot show.
  const seconds = Math.max(0, Math.floor(total || 0));
  const hours = Math.floor(seconds / 3600);
  const minutes = Math.floor((seconds % 3600) / 60);
  // Once there are hours, zero minutes are kept: 3600 gives "1h 0m 0s". For 125 the hours are 0
  // and get filtered out, which leaves "2m 5s". The seconds are a non-empty text even at zero, so
  // the result is never blank.
  return [hours && `${hours}h`, (hours || minutes) && `${minutes}m`, `${seconds % 60}s`]
    .filter(Boolean)
    .join(' ');
}

/** The device that holds a slot, else one that did. */
export function deviceOfClass(devices: readonly UserDevice[], id: string): UserDevice | undefined {
  // Only the device's class is put in lower case, so the id must come in lower case, as in
  // deviceClasses.
  const candidates = devices.filter((device) => device.device_class?.toLowerCase() === id);
  // Without an active device the first of the class is taken, so the order of the given list
  // decides. The result is undefined if the class has no device at all.
  return candidates.find((device) => device.is_active) ?? candidates[0];
}

/**
 * Accepts undefined because deviceOfClass returns that for a slot nobody has used.
 */
export function describeDevice(device: UserDevice | undefined): string[] {
  if (!device) return ['No active device'];
  const seen = device.last_seen_at && `Last seen ${localTime(device.last_seen_at, '')}`;
  const build = device.app_build && `Build ${device.app_build}`;
  return [
    joined(' · ', '', device.is_active ? 'Active' : 'Inactive', seen),
    joined(
      ' · ',
      'Device identity unavailable',
      device.device_name,
      device.manufacturer,
      device.model,
    ),
    joined(
      ' · ',
      'Platform details unavailable',
      device.platform,
      device.os_version && `OS ${device.os_version}`,
    ),
    `Orvanta: ${joined(' · ', '', device.app_version || 'Unknown version', build)}`,
  ];
}

/**
 * The moment can be passed in, so that a status can be worked out for a fixed time.
 */
export function describeSession(session: UserSession, now = Date.now()): Fact {
  // A session that expires exactly now has expired. One without an expiry date does not expire.
  const isExpired = session.expires_at && Date.parse(session.expires_at) <= now;
  // Revocation is looked at first, so a session that was revoked and has since run out still reads
  // REVOKED.
  const status = session.revoked_at ? 'REVOKED' : isExpired ? 'EXPIRED' : 'ACTIVE';
  return {
    label: session.device_name || session.device_class || 'SESSION',
    lines: [
      `${status} · ${session.auth_method || 'Authentication method unavailable'}`,
      `Started: ${localTime(session.created_at, 'Unknown')}`,
      `Expires: ${localTime(session.expires_at, 'Not recorded')}`,
    ],
    deviceId: session.device_id,
    isLive: status === 'ACTIVE',
  };
}

export const describeNetwork = (usage: UsageSession): Fact => ({
  label: joined(' · ', 'Network unavailable', usage.connection_type, usage.network_type),
  lines: [
    `Carrier: ${usage.carrier || 'Carrier unavailable'}`,
    `ISP: ${usage.isp || 'ISP unavailable'}`,
    localTime(usage.opened_at, 'Time unavailable'),
  ],
});

export const describeLocation = (usage: UsageSession): Fact => ({
  label: joined(
    ', ',
    'Approximate location unavailable',
    usage.usage_city,
    usage.usage_region,
    usage.usage_country,
  ),
  lines: [
    localTime(usage.opened_at, 'Time unavailable'),
    'Source: network-derived approximate location',
  ],
});

/**
 * A usage session counts as going on for as long as it has no closing time. Label, "Still active"
 * and isLive all follow from that one field.
 */
export const describeUsage = (usage: UsageSession): Fact => ({
  label: usage.closed_at ? 'USAGE SESSION' : 'ACTIVE USAGE SESSION',
  lines: [
    `Opened: ${localTime(usage.opened_at, 'Unknown')}`,
    `Closed: ${localTime(usage.closed_at, 'Still active')}`,
    `Duration: ${durationText(usage.total_duration_seconds)}`,
    ...(usage.close_reason ? [`Close reason: ${usage.close_reason}`] : []),
  ],
  deviceId: usage.device_id,
  isLive: !usage.closed_at,
});

export function describeDiagnostic(report: DiagnosticRecord, devices: readonly UserDevice[]): Fact {
  // The check for an id keeps a report without a device from being paired with a device record
  // that has no id either.
  const device = devices.find(({ device_id: id }) => id && id === report.device_id);
  // The fallback is empty on purpose: if nothing is known of the build, its line is left out below
  // instead of showing a phrase.
  const build = joined(
    ' · ',
    '',
    report.app_version && `v${report.app_version}`,
    report.app_build && `build ${report.app_build}`,
    report.platform,
    report.os_version,
    device?.manufacturer,
    device?.model,
  );
  // The first line takes the most specific thing known: the error's name, then its code, then its
  // message.
  return {
    label: `${report.severity || 'error'} · ${report.event_type || 'error'}`,
    lines: [
      report.error_name ||
        report.error_code ||
        report.sanitized_message ||
        'Application diagnostic event',
      joined(' / ', 'Area unavailable', report.area, report.screen),
      ...(build ? [build] : []),
      localTime(report.occurred_at, 'Time unavailable'),
    ],
  };
}
