import { sanitizeUserFacingError } from '@/base/alerts/userFacingError';
import { getOrvantaDeviceContext } from '@/base/device/deviceIdentity';
import { type Fields, textOf } from '@/base/fields';
import { askApi } from '@/server/askApi';

export interface AuthReply {
  isOk: boolean;
  status: number;
  /** The server's sentence for people; often "". */
  error: string;
  fields: Fields;
}

/** Milliseconds. The server may have to think about it, and networks can be slow. */
const authTimeout = 30_000;

/** Nothing comes of this verification: the person has to enter a phone number again. */
export class VerificationNeeded extends Error {}

/**
 * Calls one of the `/auth` paths, anonymously without a session token. Rejects only when no answer
 * came, with a sentence for people.
 */
export async function askAuthService(
  path: string,
  body: object,
  sessionToken = '',
): Promise<AuthReply> {
  const request = { body, token: sessionToken, deadline: authTimeout };
  const reply = await askApi(path, request).catch((error: unknown) => {
    throw new Error(sanitizeUserFacingError(error instanceof Error ? error.message : '', ''));
  });
  const fields = reply.fields ?? {};
  return {
    isOk: reply.isOk && fields.ok !== false,
    status: reply.status,
    error: textOf(fields.error),
    fields,
  };
}

/** An error with the server's sentence, if there is one. */
export function failureOf({ status, error }: AuthReply, fallback: string): Error {
  const message = error.trim() || fallback;
  return status === 410 ? new VerificationNeeded(message) : new Error(message);
}

export async function requireAuthReply(
  path: string,
  body: object,
  fallback: string,
): Promise<Fields> {
  const reply = await askAuthService(path, body);
  if (!reply.isOk) throw failureOf(reply, fallback);
  return reply.fields;
}

/** The common fields of requests about the account key (MAK). */
export const describeKeyRequest = async () => ({
  makProtocolVersion: 1,
  ...(await getOrvantaDeviceContext()),
});
