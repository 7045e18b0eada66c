/*
 * Keeps a short history of call steps in memory and sends it to the server as a report. A step
 * passes through `sanitize` before it is kept, so secrets in fields with telling names don't enter
 * the history. A report is sanitized again on its way into the table, which also shortens the
 * history to its 30 newest events.
 */
import { type Fields, fieldsOf, firstOf } from '@/base/fields';
import { randomLetters } from '@/base/randomLetters';
import { supabase } from '@/server/client';
import { sanitize } from './sanitize';

export interface CallDiagnosticEvent {
  id: string;
  type: string;
  callId: unknown;
  deviceRole: unknown;
  previousState: unknown;
  newState: unknown;
  eventSource: unknown;
  serverTimestamp: unknown;
  localTimestamp: string;
  terminationReason: unknown;
  transitionResult: unknown;
  payload: Fields;
  createdAt: number;
}

const maxEvents = 100;

/** Newest first, and only in memory. */
let events: readonly CallDiagnosticEvent[] = [];

/** The first pattern that matches an event's type names its source. */
const sources: [RegExp, string][] = [
  [/fcm|push/, 'FCM'],
  [/realtime|authoritative/, 'Database realtime'],
  [/reconcil|restore/, 'Server reconciliation'],
  [/room|track|media/, 'Call connection'],
  [/native|pip/, 'Native Android'],
  [/expiry|deadline|missed/, 'Shared deadline'],
  [/pressed|start_call|accept|decline/, 'User action'],
];

/**
 * The order of `sources` decides: "native_call_declined" is "Native Android", though "decline"
 * would fit a later pattern. "call_state_transition" fits none and becomes "Application".
 */
const sourceFor = (type: string): string =>
  sources.find(([pattern]) => pattern.test(type.toLowerCase()))?.[1] ?? 'Application';

/** Records a step of the latest call, to find out later what went wrong. */
export function callDiagEvent(type: string, details: Fields = {}): CallDiagnosticEvent {
  const payload = fieldsOf(sanitize(details));
  // Reads the sanitized payload, not `details`, so the fields picked out are as clean of secrets
  // as the payload.
  const first = (...names: string[]) => firstOf(payload, ...names) ?? null;
  const now = new Date();
  const event: CallDiagnosticEvent = {
    id: `diag_${now.getTime()}_${randomLetters()}`,
    type,
    callId: first('callId', 'call_id'),
    deviceRole: first('deviceRole', 'role'),
    previousState: first('previousState', 'fromState'),
    newState: first('newState', 'toState', 'callState'),
    eventSource: first('eventSource') ?? sourceFor(type),
    serverTimestamp: first('serverTimestamp', 'updated_at', 'endedAt'),
    localTimestamp: now.toISOString(),
    terminationReason: first('terminationReason', 'reason'),
    transitionResult: first('transitionResult', 'result'),
    payload,
    createdAt: now.getTime(),
  };
  // Builds a new array with the newest event in front, so the cut drops the oldest.
  events = [event, ...events].slice(0, maxEvents);
  return event;
}

export function clearCallDiagEvents(): void {
  events = [];
}

export const getCallDiagEvents = (): CallDiagnosticEvent[] => [...events];

interface CallDiagnosticReport {
  id: string;
  /** What the person says about the call. */
  note?: string;
  events: unknown;
  created_at: string;
}

/** Sends the latest events to the server. */
export async function submitCallDiagnosticReport(
  report: Partial<CallDiagnosticReport> = {},
): Promise<CallDiagnosticReport> {
  // `events` and `created_at` stand after the spread and so replace what the report brought under
  // these names. Events given by the caller still win over the history.
  const row: CallDiagnosticReport = {
    id: report.id ?? `call_report_${Date.now()}`,
    ...fieldsOf(sanitize(report)),
    events: sanitize(report.events ?? events),
    created_at: new Date().toISOString(),
  };
  const { error } = await supabase.from('ov_call_reports').insert(row);
  if (error) throw error;
  return row;
}
