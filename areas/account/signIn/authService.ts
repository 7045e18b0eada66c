import { getOrvantaDeviceContext } from '@/base/device/deviceIdentity';
import { type Fields, textOf } from '@/base/fields';
import type { ApiPath } from '@/contract/api';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';

export interface AuthReply {
  isOk: boolean;
  status: number;
  /** The server's sentence for people; often "". */
  error: string;
  fields: Fields;
}

/** Nothing comes of this verification: the person has to enter a phone number again. */
export class VerificationNeeded extends Error {}

/**
 * Asks a path of `contract/signIn.ts`. Rejects only when no answer came, with a sentence for people.
 */
export async function askAuthService<Request extends object>(
  path: ApiPath<Request, Fields>,
  request: Request,
  token?: string,
): Promise<AuthReply> {
  try {
    const fields = await ask<Request, Fields>(path, request, { token });
    return { isOk: true, status: 200, error: '', fields };
  } catch (error) {
    if (!(error instanceof ServerRefusal)) throw error;
    const { status, fields } = error;
    return { isOk: false, status, error: textOf(fields.error), fields };
  }
}

/** An error with the server's sentence, if there is one. */
export function failureOf({ status, error }: AuthReply, fallback: string): Error {
  const message = error.trim() || fallback;
  return status === 410 ? new VerificationNeeded(message) : new Error(message);
}

export async function requireAuthReply<Request extends object>(
  path: ApiPath<Request, Fields>,
  request: Request,
  fallback: string,
): Promise<Fields> {
  const reply = await askAuthService(path, request);
  if (!reply.isOk) throw failureOf(reply, fallback);
  return reply.fields;
}

/** The common fields of requests about the account key (MAK). */
export const describeKeyRequest = async () => ({
  makProtocolVersion: 1,
  ...(await getOrvantaDeviceContext()),
});
