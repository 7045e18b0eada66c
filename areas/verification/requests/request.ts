import { withSignal } from '@/base/async';
import { type Fields, fieldsOf, textOf } from '@/base/fields';
import { ORVANTA_DATABASE_URL } from '@/config/environment';
import { requireOrvantaAuthHeaders } from '@/server/headers';

export const verificationUrl = `${ORVANTA_DATABASE_URL}/functions/v1/ov-hv`;

type Method = 'GET' | 'POST' | 'PUT';

/** In milliseconds. */
const answerDeadline = 30_000;

const json = { 'Content-Type': 'application/json' };

/** What a failure says that brings no words of its own. */
export const failures = {
  case: 'Human Verification is temporarily unavailable.',
  upload: 'Unable to upload verification evidence.',
  evidence: 'Human Verification request failed.',
};

/** A success says so twice: by its status and by `ok`. Anything else is the error that it tells of. */
export function readReply<Reply>(
  { ok: isOk }: { ok: boolean },
  body: unknown,
  fallback: string,
): Reply {
  const reply = fieldsOf(body);
  if (isOk && reply.ok === true) return reply as Reply;
  throw new Error(describeFailure(reply, fallback));
}

function describeFailure({ error, missing }: Fields, fallback: string): string {
  const message = textOf(error) || fallback;
  const isListed = fallback === failures.evidence && Array.isArray(missing);
  return isListed ? `${message} Missing: ${missing.join(', ')}.` : message;
}

/** Asks about the verification as the signed-in person. */
export async function askVerification<Reply = unknown>(
  kind: keyof typeof failures,
  method: Method,
  path: string,
  body?: object,
): Promise<Reply> {
  const authorization = requireOrvantaAuthHeaders();
  return withSignal(
    async (signal) => {
      const response = await fetch(verificationUrl + path, {
        method,
        headers: { ...authorization, ...((body || kind === 'evidence') && json) },
        body: body && JSON.stringify(body),
        signal,
      });
      return readReply<Reply>(response, await response.json().catch(() => null), failures[kind]);
    },
    answerDeadline,
    failures[kind],
  );
}
