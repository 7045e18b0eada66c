/*
 * Turns a loose error report into the event that is sent, with the device and app details added.
 * Each text passes through a limit, and the message and stack first pass through withoutSecrets
 * and framesOf.
 */
import type { Fields } from '@/base/fields';
import type { DiagnosticEvent } from '@/contract/telemetry';
import { application } from '@/platform/app/application';
import { framesOf, withoutSecrets } from './withoutSecrets';

/** The only fields that leave the phone. */
export interface DiagnosticReport {
  eventType?: string;
  severity?: string;
  errorName?: string;
  message?: string;
  stack?: string;
  errorCode?: string;
  area?: string | null;
  screen?: string;
  usageSessionId?: string | null;
  precedingDurationSeconds?: number | null;
  occurredAt?: string;
}

const eventTypes = ['crash', 'error', 'warning'];
const severities = ['fatal', 'error', 'warning'];

/**
 * Both lists contain 'error', so the fallback is valid for either: 'group_create' becomes 'error',
 * and so does a missing value.
 */
const oneOf = (allowed: string[], value: unknown) =>
  allowed.includes(String(value)) ? String(value) : 'error';

const asText = (value: unknown) => String(value ?? '');
const cut = (value: unknown, limit: number) => asText(value).slice(0, limit);

/**
 * The fields are named one by one instead of spread, so an extra one such as context is dropped.
 * Secrets are removed before the cut, because half a secret at the limit might no longer be
 * recognised.
 */
export function diagnosticEventOf(report: DiagnosticReport & Fields): DiagnosticEvent {
  return {
    eventType: oneOf(eventTypes, report.eventType),
    severity: oneOf(severities, report.severity),
    errorName: cut(report.errorName, 120),
    message: cut(withoutSecrets(asText(report.message)), 2000),
    stack: cut(framesOf(asText(report.stack)), 12_000),
    errorCode: cut(report.errorCode, 100),
    area: cut(report.area, 100),
    screen: cut(report.screen, 200),
    usageSessionId: report.usageSessionId ?? null,
    precedingDurationSeconds: report.precedingDurationSeconds ?? null,
    occurredAt: report.occurredAt ?? new Date().toISOString(),
    platform: 'android',
    osVersion: asText(application.apiLevel ?? application.osVersion),
    appVersion: application.version,
    appBuild: application.build,
    deviceManufacturer: cut(application.manufacturer, 100),
    deviceModel: cut(application.modelName, 100),
  };
}
