import { reportDiagnosticEvent } from '@/areas/telemetry/diagnostics';
import { hasOnlineAccess } from '@/server/access';
import { isTransientNetworkError, reasonOf } from '@/server/requestErrors';
import type { ChatSession } from '../chat.types';
import { openKeyRing } from '../keys/keyRing';
import { resolveKey } from '../keys/resolveKey';
import { shareKeys } from '../keys/shareKeys';
import { retryDecryption } from '../messages/retryDecryption';
import { mayParticipate } from '../status';
import type { ChatJob } from './runJobs';

/** Milliseconds to wait after each failure in a row; after more of them, `checkInterval`. */
const quickRetries = [1200, 2400, 3600, 4800, 5000];
/** Looks for new phones of the other person, which need the keys. */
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

/** Resolves the key for new messages, and shares the keys with phones that lack them. */
export const keyResolution: ChatJob = {
  inputs: (chat, now, online) =>
    now.localLoaded && mayParticipate(chat, now) && [online, now.keyResolveTick],
  start(chat, isCurrent) {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let failures = 0;
    let isFirst = true;

    const look = async () => {
      let next = checkInterval;
      try {
        const canReadAll = await lookForKeys(chat, isFirst, isCurrent);
        // No timer for groups: `groupChanges` has the key resolved again when members or phones
        // change.
        if (chat.isGroup) return;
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
  isFirst: boolean,
  isCurrent: () => boolean,
): Promise<boolean> {
  const ring = await openKeyRing(chat);
  if (!isCurrent()) return true;
  // A direct chat can be written in at once: a message waits for its key if it has to.
  if (!chat.isGroup || ring.current) chat.store.setState({ chatKeyReady: true });
  if (hasOnlineAccess()) {
    // Version 1 is used only until both people have a phone with a key of its own.
    if (isFirst || ring.current < 2) await resolveKey(chat);
    if (!isCurrent()) return true;
    chat.store.setState({ chatKeyReady: true, keyError: '' });
    await shareKeys(chat, ring).catch((error) => {
      console.warn('[ChatView] keys could not be handed on', shownError(error));
    });
  }
  return retryDecryption(chat, isCurrent);
}
