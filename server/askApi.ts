import { withSignal } from '@/base/async';
import { type Fields, fieldsOf } from '@/base/fields';
import { mediaApiUrl, pushApiUrl } from '@/config/environment';
import type { ApiPath } from '@/contract/api';
import { noteServerTime } from './clock';
import { sessionToken } from './headers';

interface ApiRequest {
  /** POST with a body and GET without one, unless set. */
  method?: string;
  body?: object;
  /** Of the session that asks; without it the request is nobody's. */
  token?: string;
  /** In milliseconds. */
  deadline?: number;
  service?: ApiPath<object, object>['service'];
}

interface ApiReply {
  isOk: boolean;
  status: number;
  /** Null where the answer wasn't JSON. */
  fields: Fields | null;
}

const defaultTimeout = 15_000;

/** Asks the API service. Rejects when no answer comes in time: the request is cancelled then. */
export const askApi = (
  path: string,
  { deadline = defaultTimeout, ...request }: ApiRequest = {},
): Promise<ApiReply> =>
  withSignal(
    (signal) => sendToApi(path, { ...request, signal }),
    deadline,
    'Orvanta did not answer in time.',
  );

/** The same for callers that have a deadline of their own, or none. */
export async function sendToApi(
  path: string,
  {
    body,
    method = body ? 'POST' : 'GET',
    token,
    signal,
    service,
  }: Omit<ApiRequest, 'deadline'> & { signal?: AbortSignal },
): Promise<ApiReply> {
  const askedAt = Date.now();
  const url = service === 'media' ? mediaApiUrl(path) : pushApiUrl(path);
  const response = await fetch(url, {
    method,
    headers: {
      'Content-Type': 'application/json',
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    body: body && JSON.stringify(body),
    signal,
  });
  noteServerTime(response, askedAt);
  const reply: unknown = await response.json().catch(() => null);
  return {
    isOk: response.ok,
    status: response.status,
    fields: reply === null ? null : fieldsOf(reply),
  };
}

/**
 * Asks as the signed-in person. The answer has to say itself that it is `ok`. The media API may leave
 * that out.
 */
export async function askAsUser(
  path: string,
  request: Omit<ApiRequest, 'token'> = {},
): Promise<ApiReply & { fields: Fields }> {
  const { isOk, status, fields } = await askApi(path, { ...request, token: sessionToken() });
  const saysOk =
    fields !== null && (request.service === 'media' ? fields.ok !== false : fields.ok === true);
  return { isOk: isOk && saysOk, status, fields: fields ?? {} };
}
