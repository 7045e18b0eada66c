/*
 * Paths for following how the app is used, for reporting errors and for the header's logo.
 * `openUsage` comes first, as its reply holds the session id that the heartbeat, area and close
 * calls must send. An error report can name that session too, but also goes without one.
 */
import {
  type DecoderType,
  exact,
  nullable,
  nullish,
  number,
  object,
  optional,
  string,
} from 'decoders';

import { pathsWith } from './api';
import { text } from './values';

const path = pathsWith({ envelope: 'none' });

/** The logo in the dashboard's header. An inactive one has no address. */
export const appBranding = pathsWith({ envelope: 'none', isAnonymous: true })(
  'GET /auth/app-branding',
  {
    reply: {
      branding: object({ version: number, status: string, dashboardHeaderLogoUrl: string }),
    },
  },
);

/** The phone's connection. */
const network = {
  connectionType: nullish(string),
  carrier: nullish(string),
  networkType: nullish(string),
  isp: nullish(string),
  locationSource: nullish(string),
};
const ofSession = { usageSessionId: string };

/**
 * The reply may lack `usageSession`; then there is no id for the calls that follow.
 */
export const openUsage = path('POST /usage/open', {
  request: network,
  reply: { usageSession: optional(object({ id: string })) },
});
/**
 * Sends the connection again, as it can change during a session. Its fields may be left out, the
 * session id may not.
 */
export const continueUsage = path('POST /usage/heartbeat', {
  request: { ...ofSession, ...network },
});
export const recordArea = path('POST /usage/area', { request: { ...ofSession, area: string } });
export const closeUsage = path('POST /usage/close', { request: { ...ofSession, reason: text } });

/** All that is told of an error. Other fields are refused: they could hold what people wrote. */
const diagnosticEvent = exact({
  eventType: string,
  severity: string,
  errorName: string,
  message: string,
  stack: string,
  errorCode: string,
  area: string,
  screen: string,
  usageSessionId: nullable(string),
  precedingDurationSeconds: nullable(number),
  occurredAt: string,
  platform: string,
  osVersion: string,
  appVersion: nullable(string),
  appBuild: nullable(string),
  deviceManufacturer: string,
  deviceModel: string,
});
export type DiagnosticEvent = DecoderType<typeof diagnosticEvent>;

/**
 * Nullable fields must still be present: without a session, send `usageSessionId: null` and don't
 * omit it.
 */
export const reportDiagnostic = path('POST /diagnostics/event', { request: diagnosticEvent });
