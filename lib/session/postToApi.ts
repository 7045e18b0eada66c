import { pushApiUrl } from '@/config/environment';
import { withDeadline } from '@/lib/async';
import { type Fields, fieldsOf } from '../supabase/repositories/userRecords';

export interface ApiReply {
  isOk: boolean;
  status: number;
  /** Null where the answer wasn't JSON. */
  fields: Fields | null;
}

const usualDeadline = 15_000;

/**
 * Posts to the API service as the owner of a session token, or as nobody. Rejects when no answer
 * comes in time: the request is cancelled then.
 */
export async function postToApi(
  path: string,
  body: object,
  { token = '', deadline = usualDeadline } = {},
): Promise<ApiReply> {
  const cancel = new AbortController();
  const answer = post(path, body, token, cancel.signal);
  try {
    return await withDeadline(answer, deadline, 'Orvanta did not answer in time.');
  } finally {
    cancel.abort();
  }
}

async function post(path: string, body: object, token: string, signal: AbortSignal) {
  const response = await fetch(pushApiUrl(path), {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    body: JSON.stringify(body),
    signal,
  });
  const reply: unknown = await response.json().catch(() => null);
  return {
    isOk: response.ok,
    status: response.status,
    fields: reply === null ? null : fieldsOf(reply),
  };
}
