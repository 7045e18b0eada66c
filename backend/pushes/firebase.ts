import { setTimeout } from 'node:timers/promises';
import { GoogleAuth } from 'google-auth-library';

import { isShownByApp } from '../../contract/pushes';
import { describeFailure } from '../hosted/failures';

export type PushData = Record<string, string>;

export interface Delivery {
  /** Wakes a phone that sleeps. Android then also lets the app ring. */
  isUrgent?: boolean;
  /** A phone that can't be reached until then never gets the push. */
  expiresAt?: Date;
}

/** What became of it. Nobody has the phone of a token that is gone, and what is put off can be sent again. */
type Outcome = 'taken' | 'gone' | 'put off';

const scopes = ['https://www.googleapis.com/auth/firebase.messaging'];

/** Firebase refuses more. In bytes. */
const maxSize = 4096;

const attempts = 5;

/** In milliseconds. */
const longestWait = 30_000;

const bytesOf = (value: unknown) => Buffer.byteLength(JSON.stringify(value));

/** As Firebase wants it: see `README.md` on what a phone shows of it. */
function messageTo(token: string, data: PushData, { isUrgent, expiresAt }: Delivery) {
  const { title, body, type = '', pushId: tag } = data;
  const isNotice = Boolean(title && body) && !isShownByApp(type);
  const message = {
    token,
    data,
    ...(isNotice && { notification: { title, body } }),
    android: {
      priority: isUrgent ? 'HIGH' : 'NORMAL',
      ...(expiresAt && { ttl: `${Math.max(0, Math.ceil((+expiresAt - Date.now()) / 1000))}s` }),
      // Sent once more, it takes the place of the first.
      ...(isNotice && { notification: { channel_id: 'chat_messages', tag } }),
    },
  };
  // The phone then says that there is a message.
  return bytesOf(message) > maxSize
    ? { ...message, data: { ...data, encryptedPreview: '' } }
    : message;
}

interface Refusal {
  error?: {
    message?: string;
    details?: { errorCode?: string; fieldViolations?: { field?: string }[] }[];
  };
}

const isTokenGone = ({ error }: Refusal): boolean =>
  error?.details?.some(
    ({ errorCode = '', fieldViolations = [] }) =>
      ['UNREGISTERED', 'SENDER_ID_MISMATCH'].includes(errorCode) ||
      fieldViolations.some(({ field }) => field === 'message.token'),
  ) ?? false;

/** Firebase Cloud Messaging, with the service account that `GOOGLE_APPLICATION_CREDENTIALS` names. */
export function openFirebase(
  address = process.env.PUSH_SERVICE_ADDRESS ?? 'https://fcm.googleapis.com',
  account = new GoogleAuth({ scopes }),
) {
  async function post(message: object): Promise<{ outcome: Outcome; pause?: number }> {
    const path = `/v1/projects/${await account.getProjectId()}/messages:send`;
    const response = await fetch(address + path, {
      method: 'POST',
      headers: {
        authorization: `Bearer ${await account.getAccessToken()}`,
        'content-type': 'application/json',
      },
      body: JSON.stringify({ message }),
      signal: AbortSignal.timeout(10_000),
    });
    if (response.ok) return { outcome: 'taken' };
    const refusal = (await response.json().catch(() => ({}))) as Refusal;
    if (isTokenGone(refusal)) return { outcome: 'gone' };
    const { status } = response;
    console.error(`Firebase answers ${status}: ${refusal.error?.message ?? ''}`);
    // It would refuse the same message again.
    if (status === 400) return { outcome: 'taken' };
    return { outcome: 'put off', pause: Number(response.headers.get('retry-after')) * 1000 };
  }

  /** Tries again after failures that may pass, for half a minute. What waits longer is sent anew later. */
  return async function send(token: string, data: PushData, delivery: Delivery): Promise<Outcome> {
    for (let attempt = 1; ; attempt++) {
      const { outcome, pause } = await post(messageTo(token, data, delivery)).catch((error) => {
        console.error(`Firebase can’t be reached: ${describeFailure(error)}`);
        return { outcome: 'put off' as const, pause: 0 };
      });
      const wait = pause || 1000 * 2 ** (attempt - 1);
      const isLate = delivery.expiresAt && delivery.expiresAt.getTime() <= Date.now() + wait;
      if (outcome !== 'put off' || attempt === attempts || isLate || wait > longestWait)
        return outcome;
      await setTimeout(wait, undefined, { ref: false });
    }
  };
}

export type Firebase = ReturnType<typeof openFirebase>;
