import { createClient } from '@supabase/supabase-js';

import { withSignal } from '@/base/async';
import { BACKEND_CLIENT_KEY, ORVANTA_DATABASE_URL } from '@/config/environment';
import { noteServerTime } from './clock';
import { SessionSocket } from './sessionSocket';
import { sessionToken } from './sessionToken';

export const ORVANTA_SUPABASE_URL = ORVANTA_DATABASE_URL;
export const ORVANTA_SUPABASE_PUBLISHABLE_KEY = BACKEND_CLIENT_KEY;

/**
 * In milliseconds, until the answer begins, and again until it is there: a line can be up and carry nothing.
 */
const answerDeadline = 30_000;
const late = 'Network request timed out';

/**
 * Sends each request with the session of that moment, whatever the caller has set. The answer is all here when
 * it returns: the library would wait for the rest without an end.
 */
export const orvantaSessionFetch: typeof fetch = (url, options) => {
  const headers = new Headers(options?.headers);
  const token = sessionToken();
  if (token) headers.set('x-orvanta-session', token);
  // The library's version, which would travel with each message.
  headers.delete('x-client-info');
  const send = async (signal: AbortSignal, beginAnew: () => void) => {
    const askedAt = Date.now();
    const response = await fetch(url, { ...options, headers, signal });
    noteServerTime(response, askedAt);
    beginAnew();
    const text = await response.text();
    // A network that wants people to sign in answers with its own page, as if all were well.
    if (response.ok && isPage(response)) throw new Error('Network request failed');
    const { status, statusText } = response;
    return new Response(text || null, { status, statusText, headers: response.headers });
  };
  return withSignal(send, answerDeadline, late, options?.signal ?? undefined).catch((error) => {
    // The library tries again three times by itself, but no request that was cancelled.
    throw error.message === late ? Object.assign(error, { name: 'AbortError' }) : error;
  });
};

/** The server answers with JSON only. */
const isPage = ({ headers }: Response): boolean =>
  headers.get('content-type')?.startsWith('text/html') === true;

/** The hosted project. Its own sign-in is not used: the session header says who asks. */
export const supabase = createClient(ORVANTA_SUPABASE_URL, ORVANTA_SUPABASE_PUBLISHABLE_KEY, {
  accessToken: async () => ORVANTA_SUPABASE_PUBLISHABLE_KEY,
  global: { fetch: orvantaSessionFetch },
  // The library notices a dead line after two of these intervals at the latest: until then, nothing arrives.
  realtime: { transport: SessionSocket, heartbeatIntervalMs: 15_000 },
});

export default supabase;
