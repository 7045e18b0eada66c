import { isInForeground, onAppPhaseChange } from '@/platform/app/appState';
import { classifyUsageArea, type UsageArea } from './usageArea';
import {
  closeUsageSession,
  heartbeatUsageSession,
  openUsageSession,
  recordUsageArea,
} from './usageRequests';

const heartbeatInterval = 60_000;

const warn = (step: string) => (error: unknown) => {
  console.warn(`[UsageTelemetry] ${step} failed`, error);
  return null;
};

/** Reports when the app is in use, and which area of it. */
export function createUsageTracker() {
  /** Set while the session is being opened, so that all callers wait for the same one. */
  let session: Promise<string | null> | null = null;
  let sessionId: string | null = null;
  let area: UsageArea | null = null;
  let areaEnteredAt = Date.now();

  function open(): Promise<string | null> {
    if (session) return session;
    const opening = openUsageSession()
      .catch(warn('open'))
      .then((id) => {
        if (session !== opening) return id;
        sessionId = id;
        // Lets the next call try again.
        if (!id) session = null;
        return id;
      });
    session = opening;
    return opening;
  }

  async function close(reason: string): Promise<void> {
    const closing = session;
    session = null;
    sessionId = null;
    area = null;
    const id = await closing;
    if (id) await closeUsageSession(id, reason);
  }

  async function beat(): Promise<void> {
    const id = await open();
    if (id) await heartbeatUsageSession(id).catch(warn('heartbeat'));
  }

  return {
    /** Returns the function that ends it. */
    start(): () => void {
      void open();
      const timer = setInterval(() => {
        if (isInForeground()) void beat();
      }, heartbeatInterval);
      const stopListening = onAppPhaseChange((phase) => {
        if (phase === 'active') void open();
        else close(phase).catch(warn('close'));
      });
      return () => {
        clearInterval(timer);
        stopListening();
        // Best effort: the server ends silent sessions by itself.
        close('unmount').catch(() => {});
      };
    },

    async enter(path: string): Promise<void> {
      const next = classifyUsageArea(path);
      if (next === area) return;
      area = next;
      areaEnteredAt = Date.now();
      const id = await open();
      if (id) await recordUsageArea(id, next).catch(warn('area'));
      else if (area === next) area = null;
    },

    /** The current usage, for error reports. */
    describe: () => ({
      usageSessionId: sessionId,
      area,
      precedingDurationSeconds: Math.max(0, Math.floor((Date.now() - areaEnteredAt) / 1000)),
    }),
  };
}
