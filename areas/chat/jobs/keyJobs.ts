import { reportDiagnosticEvent } from '@/areas/telemetry/diagnostics';
import { isInForeground } from '@/platform/app/appState';
import { hasOnlineAccess } from '@/server/access';
import { isTransientNetworkError, reasonOf } from '@/server/requestErrors';
import type { ChatSession } from '../chat.types';
import { hasOtherPhone } from '../keys/envelopes';
import { type KeyRing, openKeyRing } from '../keys/keyRing';
import { resolveKey } from '../keys/resolveKey';
import { retryDecryption } from '../messages/retryDecryption';
import { mayParticipate } from '../status';
import type { ChatJob } from './runJobs';

/** Milliseconds to wait after each failure in a row; after more of them, `checkInterval`. */
const quickRetries = [1200, 2400, 3600, 4800, 5000];
/** Until both people have a phone with a key of its own. */
const checkInterval = 10_000;
/** While this phone still waits for keys from another one. */
const newPhoneInterval = 4000;

/** The error as people see it: without secrets, and short enough for an alert. */
const shownError = (error: unknown) =>
  (reasonOf(error) || 'Unknown chat encryption error')
    .replace(/bearer\s+[\w.~+/-]+/gi, 'Bearer [REDACTED]')
    .slice(0, 240);

function report(message: string): void {
  const about = { errorName: 'ChatCryptoRegistrationError', area: 'Messages' };
  reportDiagnosticEvent({ eventType: 'error', severity: 'error', message, ...about }).catch(() => {
    // Reporting is best effort.
  });
}

/** Resolves the key for new messages, and finds those of messages that can't be read yet. */
export const keyResolution: ChatJob = {
  inputs: (chat, now, online) =>
    now.localLoaded && mayParticipate(chat, now) && [online, now.keyResolveTick],
  start(chat, isCurrent) {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let failures = 0;
    let isFirst = true;

    const look = async () => {
      let next = checkInterval;
      // Nobody reads or writes here now.
      if (!isFirst && !isInForeground()) {
        timer = setTimeout(look, next);
        return;
      }
      try {
        const ring = await openKeyRing(chat);
        const canReadAll = await lookForKeys(chat, ring, isFirst, isCurrent);
        // A group's key needs no timer: `groupChanges` has it resolved again when members or phones
        // change.
        if (canReadAll && (chat.isGroup || ring.current > 1)) return;
        if (!canReadAll) next = newPhoneInterval;
        isFirst = false;
        failures = 0;
      } catch (error) {
        if (!isCurrent()) return;
        const message = shownError(error);
        console.warn('[ChatView] key resolution failed', message);
        chat.store.setState(({ chatKeyReady }) => ({ keyError: chatKeyReady ? '' : message }));
        if (!failures && !isTransientNetworkError(error)) report(message);
        next = quickRetries[failures] ?? checkInterval;
        failures += 1;
      }
      if (isCurrent()) timer = setTimeout(look, next);
    };
    void look();
    return () => clearTimeout(timer);
  },
};

async function lookForKeys(
  chat: ChatSession,
  ring: KeyRing,
  isFirst: boolean,
  isCurrent: () => boolean,
): Promise<boolean> {
  if (!isCurrent()) return true;
  // A direct chat can be written in at once: a message waits for its key if it has to.
  if (!chat.isGroup || ring.current) chat.store.setState({ chatKeyReady: true });
  if (hasOnlineAccess()) {
    // Version 1 is used only until both people have a phone with a key of its own.
    const isWorthAsking = async () =>
      isFirst || (!chat.isGroup && ring.current < 2 && (await hasOtherPhone(chat)));
    if (await isWorthAsking()) await resolveKey(chat, ring);
    if (!isCurrent()) return true;
    chat.store.setState({ chatKeyReady: true, keyError: '' });
  }
  return retryDecryption(chat, isCurrent);
}
