/*
 * Sends a verification request to an edge function and returns its reply, or throws an error with
 * a text for the person. `askVerification` fills the path, adds the authorization and fetches
 * under a time limit, then `readReply` decides whether the reply counts as success. The `kind`
 * picks the fallback text and whether missing parts are listed.
 */
import { withSignal } from '@/base/async';
import { type Fields, fieldsOf, textOf } from '@/base/fields';
import { ORVANTA_DATABASE_URL } from '@/config/environment';
import type { ApiPath } from '@/contract/api';
import { fillPath } from '@/server/ask';
import { requireOrvantaAuthHeaders } from '@/server/headers';

/** Shown for errors without a message. */
export const failures = {
  case: 'Human Verification is temporarily unavailable.',
  upload: 'Unable to upload verification evidence.',
  evidence: 'Human Verification request failed.',
};

/** In milliseconds. */
const answerTimeout = 30_000;

const json = { 'Content-Type': 'application/json' };

/** These are edge functions, not API paths. */
export const functionUrl = (address: string): string =>
  `${ORVANTA_DATABASE_URL}/functions/v1${address}`;

/** Throws unless both the HTTP status and `ok` report success. */
export function readReply<Reply>(isOk: boolean, body: unknown, kind: keyof typeof failures): Reply {
  // A reply with HTTP status 200 still fails if `ok` is absent or is anything but the boolean
  // true.
  const reply = fieldsOf(body);
  if (isOk && reply.ok === true) return reply as Reply;
  throw new Error(describeFailure(reply, kind));
}

function describeFailure({ error, missing }: Fields, kind: keyof typeof failures): string {
  const message = textOf(error) || failures[kind];
  // For `evidence`, the error `Incomplete.` with `nin` missing becomes `Incomplete. Missing: nin.`
  // For the other kinds the list is left out.
  const isListed = kind === 'evidence' && Array.isArray(missing);
  return isListed ? `${message} Missing: ${missing.join(', ')}.` : message;
}

/** Sends a request as the signed-in person. */
export async function askVerification<Request extends object, Reply extends object>(
  kind: keyof typeof failures,
  { method, path }: ApiPath<Request, Reply>,
  request: Request,
): Promise<Reply> {
  // Comes first, so that if it throws, no request is sent.
  const authorization = requireOrvantaAuthHeaders();
  const { address, rest } = fillPath(path, request);
  // Only the fields that `fillPath` leaves over go into the body. If none are left, no body is
  // sent, though `evidence` requests still carry the JSON header.
  const hasBody = Object.keys(rest).length > 0;
  return withSignal(
    async (signal) => {
      const response = await fetch(functionUrl(address), {
        method,
        headers: { ...authorization, ...((hasBody || kind === 'evidence') && json) },
        body: hasBody ? JSON.stringify(rest) : undefined,
        signal,
      });
      // The body is read inside the callback, so the wait for it falls under the same limit. A
      // body that isn't JSON becomes null instead of ending in a parser error.
      return readReply<Reply>(response.ok, await response.json().catch(() => null), kind);
    },
    answerTimeout,
    failures[kind],
  );
}
