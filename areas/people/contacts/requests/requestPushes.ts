import { askAsUser } from '@/server/askApi';

const attempts = 3;
const attemptDeadline = 8_000;
const pausePerAttempt = 500;

/** Sends the push for a request. False after three failed attempts; never rejects. */
export async function sendContactRequestPush(push: {
  recipientOvUserId: string;
  fromOvUserId: string;
  fromName: string;
}): Promise<boolean> {
  let lastError: unknown;
  for (let attempt = 1; attempt <= attempts; attempt++) {
    try {
      const { isOk, status, fields } = await askAsUser('/push/contact-request', {
        body: push,
        deadline: attemptDeadline,
      });
      console.info('[OrvantaPush] contact request push result', attempt, status, fields);
      if (isOk && Number(fields.sent) > 0) return true;
      lastError = new Error(`Contact request notification delivery failed (${status})`);
    } catch (error) {
      console.warn('[OrvantaPush] contact request push attempt failed', attempt, error);
      lastError = error;
    }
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
    const body = { ...acceptedBy, recipientOvUserId: toUid };
    const { status, fields } = await askAsUser('/push/contact-request-accepted', {
      body,
      deadline: attemptDeadline,
    });
    console.info('[OrvantaPush] contact accepted push result', status, fields);
  } catch (error) {
    console.warn('[OrvantaPush] contact accepted push failed', error);
  }
}
