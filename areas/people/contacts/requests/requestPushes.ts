/*
 * Asks the server to push news of a sent or an accepted request to the other person. Failures are
 * logged and not thrown, so callers can go on without the push. A new request is tried repeatedly,
 * an acceptance just once.
 */
import type { RequestOf } from '@/contract/api';
import { announceAcceptance, announceContactRequest } from '@/contract/contactRequests';
import { ask } from '@/server/ask';

const attempts = 3;
/**
 * The pause grows with each attempt: 500 ms after the first, 1000 ms after the second.
 */
const pausePerAttempt = 500;

/** Sends the push for a request. False after three failed attempts; never rejects. */
export async function sendContactRequestPush(
  push: RequestOf<typeof announceContactRequest>,
): Promise<boolean> {
  let lastError: unknown;
  for (let attempt = 1; attempt <= attempts; attempt++) {
    try {
      const { sent } = await ask(announceContactRequest, push);
      console.info('[OrvantaPush] contact request push result', attempt, sent);
      // An answer that reached no phone counts as a failed attempt, too.
      if (sent > 0) return true;
      lastError = new Error('Contact request notification reached no phone');
    } catch (error) {
      console.warn('[OrvantaPush] contact request push attempt failed', attempt, error);
      lastError = error;
    }
    // No pause after the last attempt, as nothing follows it.
    if (attempt < attempts) await pause(attempt * pausePerAttempt);
  }
  console.warn('[OrvantaPush] contact request notification exhausted retries', lastError);
  return false;
}

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Never rejects. */
export async function sendContactAcceptedPush({
  toUid,
  ...acceptedBy
}: {
  toUid: string;
  acceptedByUid: string;
  acceptedByName: string;
  acceptedByPhone: string;
  acceptedByAvatar: string;
}): Promise<void> {
  try {
    const { sent } = await ask(announceAcceptance, { ...acceptedBy, recipientOvUserId: toUid });
    console.info('[OrvantaPush] contact accepted push result', sent);
  } catch (error) {
    console.warn('[OrvantaPush] contact accepted push failed', error);
  }
}
