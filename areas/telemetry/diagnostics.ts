import { keyedQueue } from '@/base/async';
import type { Fields } from '@/base/fields';
import { askApi } from '@/server/askApi';
import { sessionToken } from '@/server/headers';
import { useAppStore } from '@/store/appStore';
import { type DiagnosticEvent, type DiagnosticReport, diagnosticEventOf } from './diagnosticEvent';
import { pendingDiagnosticsKey } from './storedKeys';

const maxQueueLength = 30;

const currentUserId = () => useAppStore.getState().user?.ovUserId.trim() ?? '';

/** Reports and deliveries take turns, so that none writes over what another has stored. */
const enqueue = keyedQueue();
const inTurn = (step: () => Promise<void>) => enqueue('diagnostics', step);

/** Never fails for what is stored: a damaged queue is an empty one. */
async function readQueue(userId: string): Promise<DiagnosticEvent[]> {
  const stored = await pendingDiagnosticsKey.of(userId).get();
  return Array.isArray(stored) ? stored.slice(-maxQueueLength) : [];
}

const writeQueue = (userId: string, events: DiagnosticEvent[]) =>
  events.length
    ? pendingDiagnosticsKey.of(userId).set(events)
    : pendingDiagnosticsKey.of(userId).remove();

/** False as long as trying again may help. */
async function isSettled(event: DiagnosticEvent, token: string): Promise<boolean> {
  try {
    const { isOk, status } = await askApi('/diagnostics/event', { body: event, token });
    // What the service refuses for good would hold up everything behind it.
    return isOk || status === 400 || status === 422;
  } catch {
    return false;
  }
}

async function deliver(): Promise<void> {
  const userId = currentUserId();
  const token = sessionToken();
  if (!userId || !token) return;
  const events = await readQueue(userId);
  if (!events.length) return;
  let settled = 0;
  for (const event of events) {
    if (!(await isSettled(event, token))) break;
    settled += 1;
  }
  await writeQueue(userId, events.slice(settled));
}

/** Keeps the report until the server has it. While signed out there is nobody to report for. */
export const reportDiagnosticEvent = (report: DiagnosticReport & Fields): Promise<void> =>
  inTurn(async () => {
    const userId = currentUserId();
    if (!userId) return;
    const events = await readQueue(userId);
    await writeQueue(userId, [...events, diagnosticEventOf(report)].slice(-maxQueueLength));
    await deliver();
  });

export const flushPendingDiagnostics = (): Promise<void> => inTurn(deliver);
