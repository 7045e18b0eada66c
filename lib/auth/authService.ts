import { pushApiUrl } from '@/config/environment';
import { sanitizeUserFacingError } from '../alerts/userFacingError';
import { type Fields, fieldsOf } from '../supabase/repositories/userRecords';

export interface AuthReply {
  isOk: boolean;
  status: number;
  /** What the service says went wrong, for people; often empty. */
  error: string;
  fields: Fields;
}

/**
 * Asks one of the `/auth` paths, as nobody unless there is a session token. Rejects only when no
 * answer came, with a sentence for people.
 */
export async function askAuthService(
  path: string,
  body: object,
  sessionToken = '',
): Promise<AuthReply> {
  const response = await fetch(pushApiUrl(path), {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      ...(sessionToken && { Authorization: `Bearer ${sessionToken}` }),
    },
    body: JSON.stringify(body),
  }).catch((error: unknown) => {
    throw new Error(sanitizeUserFacingError(error instanceof Error ? error.message : '', ''));
  });
  const fields = fieldsOf(await response.json().catch(() => null));
  return {
    isOk: response.ok && fields.ok !== false,
    status: response.status,
    error: textOf(fields.error),
    fields,
  };
}

export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';
