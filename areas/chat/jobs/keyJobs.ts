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

/** After these failures in a row it looks again only as often as it does when all is well. */
const quickRetries = [1200, 2400, 3600, 4800, 5000];
/** While the chat is open new phones may join, which need the keys of this one. */
const checkInterval = 10_000;
/** A new phone waits for another to notice it. */
const newPhoneInterval = 4000;

/** For people: without anything secret, and not longer than an alert. */
const shownError = (error: unknown) =>
  (reasonOf(error) || 'Unknown chat encryption error')
    .replace(/bearer\s+[\w.~+/-]+/gi, 'Bearer [REDACTED]')
    .slice(0, 240);

function report(message: string): void {
  const about = { errorName: 'ChatCryptoRegistrationError', area: 'Messages' };
  reportDiagnosticEvent({ eventType: 'error', severity: 'error', message, ...about }).catch(() => {
    // The chat has nothing to do with whether its trouble can be reported.
  });
}

/** Finds the key to write with, and keeps the keys of both sides' phones complete. */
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
        // A group's news say when somebody joins, leaves or has a new phone.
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
  // A direct chat can be written in at once: what is written waits for its key if it has to.
  if (!chat.isGroup || ring.current) chat.store.setState({ chatKeyReady: true });
  if (hasOnlineAccess()) {
    // Version 1 only serves until the other person has a phone with a key of its own.
    if (isFirst || ring.current < 2) await resolveKey(chat);
    if (!isCurrent()) return true;
    chat.store.setState({ chatKeyReady: true, keyError: '' });
    await shareKeys(chat, ring).catch((error) => {
      console.warn('[ChatView] keys could not be handed on', shownError(error));
    });
  }
  return retryDecryption(chat, isCurrent);
}
