import { pushApiUrl } from '@/config/environment';
import { withDeadline } from '@/lib/async';
import { getPushAuthHeaders } from '../session/headers';
import { type Fields, fieldsOf } from '../supabase/repositories/userRecords';

export interface ServiceReply {
  /** Both the status and the reply's own `ok` have to say so. */
  isSuccess: boolean;
  status: number;
  /** Empty where the answer wasn't JSON. */
  reply: Fields;
}

/** Asks the API service as the signed-in person; with a body it posts. Rejects without an answer. */
export async function askService(
  path: string,
  { body, deadline }: { body?: object; deadline?: number } = {},
): Promise<ServiceReply> {
  const cancel = new AbortController();
  const answer = send(path, body, cancel.signal);
  if (!deadline) return answer;
  try {
    return await withDeadline(answer, deadline, 'Orvanta did not answer in time.');
  } catch (error) {
    cancel.abort();
    throw error;
  }
}

async function send(path: string, body: object | undefined, signal: AbortSignal) {
  const response = await fetch(pushApiUrl(path), {
    method: body ? 'POST' : 'GET',
    headers: { ...getPushAuthHeaders(), 'Content-Type': 'application/json' },
    body: body && JSON.stringify(body),
    signal,
  });
  const reply = fieldsOf(await response.json().catch(() => null));
  return { isSuccess: response.ok && reply.ok === true, status: response.status, reply };
}
