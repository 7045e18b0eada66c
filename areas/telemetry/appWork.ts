/*
 * Builds the telemetry work of the app: delivering queued reports, catching uncaught errors, and
 * following usage. All of it shares one usage tracker, which is why the items are made together:
 * the error handler reads from the tracker what the usage items feed into it. The caller has to
 * run the items, as creating them starts nothing.
 */
import { perSession, type WorkItem } from '@/areas/account/work/workItem';
import { fieldsOf } from '@/base/fields';
import { onUncaughtError } from '@/platform/app/uncaughtErrors';
import { flushPendingDiagnostics, reportDiagnosticEvent } from './diagnostics';
import { classifyUsageArea } from './usageArea';
import { createUsageTracker } from './usageTracker';

/** Anything can be thrown: the server's client throws plain objects. */
function describeError(error: unknown) {
  // Only a textual stack is kept; a missing name or message gets a default.
  const { name, message, stack } = fieldsOf(error);
  return {
    errorName: String(name || 'Error'),
    message: String(message || error || 'Unknown application error'),
    stack: typeof stack === 'string' ? stack : undefined,
  };
}

/** Usage and error reports. An error report includes the current usage. */
export function createTelemetryWork() {
  const usage = createUsageTracker();

  const diagnosticsDelivery: WorkItem = {
    // A change of path is also an occasion to retry what is still queued.
    inputs: (now) => [now.hydrationRetries, now.path],
    start() {
      // On failure the reports stay queued.
      flushPendingDiagnostics().catch(() => {});
    },
  };

  const errorReporting: WorkItem = {
    inputs: (now) => [now.path],
    // The handler holds the path it was started with, so it is registered anew for each path.
    start: ({ path }) =>
      onUncaughtError((error, isFatal) => {
        const used = usage.describe();
        reportDiagnosticEvent({
          ...describeError(error),
          ...used,
          eventType: isFatal ? 'crash' : 'error',
          severity: isFatal ? 'fatal' : 'error',
          area: used.area ?? classifyUsageArea(path),
          screen: path,
          occurredAt: new Date().toISOString(),
        }).catch(() => {});
      }),
  };

  const usageSession: WorkItem = {
    inputs: perSession,
    start: () => usage.start(),
  };

  const usageArea: WorkItem = {
    // The area is entered only once the person is admitted and a path is known.
    inputs: (now) => now.admitted && now.path !== '' && [now.path, now.userId, now.token],
    start: ({ path }) => void usage.enter(path),
  };

  return { diagnosticsDelivery, errorReporting, usageSession, usageArea };
}
