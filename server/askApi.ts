import { withSignal } from '@/base/async';
import { type Fields, fieldsOf } from '@/base/fields';
import { pushApiUrl } from '@/config/environment';
import { sessionToken } from './headers';

interface ApiRequest {
  /** POST with a body, otherwise GET. */
  method?: string;
  body?: object;
  /** The session's token; without it the request is anonymous. */
  token?: string;
  /** In milliseconds. */
  deadline?: number;
}

interface ApiReply {
  isOk: boolean;
  status: number;
  /** Null if the answer wasn't JSON. */
  fields: Fields | null;
}

const defaultTimeout = 15_000;

/** Calls the API. Cancels the request and rejects if no answer comes in time. */
export const askApi = (
  path: string,
  { deadline = defaultTimeout, ...request }: ApiRequest = {},
): Promise<ApiReply> =>
  withSignal(
    (signal) => sendToApi(path, { ...request, signal }),
    deadline,
    'Orvanta did not answer in time.',
  );

/** Without a timeout, for callers that have their own. */
export async function sendToApi(
  path: string,
  {
    body,
    method = body ? 'POST' : 'GET',
    token,
    signal,
  }: Omit<ApiRequest, 'deadline'> & { signal?: AbortSignal },
): Promise<ApiReply> {
  const response = await fetch(pushApiUrl(path), {
    method,
    headers: {
      'Content-Type': 'application/json',
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    body: body && JSON.stringify(body),
    signal,
  });
  const reply: unknown = await response.json().catch(() => null);
  return {
    isOk: response.ok,
    status: response.status,
    fields: reply === null ? null : fieldsOf(reply),
  };
}

/** Calls the API as the signed-in person. `isOk` also needs `ok: true` in the answer. */
export async function askAsUser(
  path: string,
  request: Omit<ApiRequest, 'token'> = {},
): Promise<ApiReply & { fields: Fields }> {
  const { isOk, status, fields } = await askApi(path, { ...request, token: sessionToken() });
  return { isOk: isOk && fields?.ok === true, status, fields: fields ?? {} };
}
