import { keyedQueue } from '@/base/async';
import type { Fields } from '@/base/fields';
import { type DiagnosticEvent, reportDiagnostic } from '@/contract/telemetry';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';
import { sessionToken } from '@/server/sessionToken';
import { useAppStore } from '@/store/appStore';
import { type DiagnosticReport, diagnosticEventOf } from './diagnosticEvent';
import { pendingDiagnosticsKey } from './storedKeys';

const maxQueueLength = 30;

const currentUserId = () => useAppStore.getState().user?.ovUserId.trim() ?? '';

/** In order, so that nobody overwrites another's changes of the queue. */
const enqueue = keyedQueue();
const inOrder = (step: () => Promise<void>) => enqueue('diagnostics', step);

/** A damaged queue counts as empty. */
async function readQueue(userId: string): Promise<DiagnosticEvent[]> {
  const stored = await pendingDiagnosticsKey.of(userId).get();
  return Array.isArray(stored) ? stored.slice(-maxQueueLength) : [];
}

const writeQueue = (userId: string, events: DiagnosticEvent[]) =>
  events.length
    ? pendingDiagnosticsKey.of(userId).set(events)
    : pendingDiagnosticsKey.of(userId).remove();

/** True once the event is delivered or refused for good; false if a retry may help. */
async function isDone(event: DiagnosticEvent, token: string): Promise<boolean> {
  try {
    await ask(reportDiagnostic, event, { token });
    return true;
  } catch (error) {
    // Drop refused events: they would block the queue.
    return error instanceof ServerRefusal && [400, 422].includes(error.status);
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
    if (!(await isDone(event, token))) break;
    settled += 1;
  }
  await writeQueue(userId, events.slice(settled));
}

/** Queues a report until the server has it. Does nothing while signed out. */
export const reportDiagnosticEvent = (report: DiagnosticReport & Fields): Promise<void> =>
  inOrder(async () => {
    const userId = currentUserId();
    if (!userId) return;
    const events = await readQueue(userId);
    await writeQueue(userId, [...events, diagnosticEventOf(report)].slice(-maxQueueLength));
    await deliver();
  });

export const flushPendingDiagnostics = (): Promise<void> => inOrder(deliver);
