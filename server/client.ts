import { createClient } from '@supabase/supabase-js';

import { BACKEND_CLIENT_KEY, ORVANTA_DATABASE_URL } from '@/config/environment';
import { noteServerTime } from './clock';
import { SessionSocket } from './sessionSocket';
import { sessionToken } from './sessionToken';

export const ORVANTA_SUPABASE_URL = ORVANTA_DATABASE_URL;
export const ORVANTA_SUPABASE_PUBLISHABLE_KEY = BACKEND_CLIENT_KEY;

/** A phone that changes networks would wait for an answer on the old one without an end. */
const answerDeadline = 30_000;

/** It answers with JSON only. */
const databaseAddress = `${ORVANTA_DATABASE_URL}/rest/`;

/** Sends each request with the session of that moment, whatever the caller has set. */
export const orvantaSessionFetch: typeof fetch = async (url, options) => {
  const headers = new Headers(options?.headers);
  const token = sessionToken();
  if (token) headers.set('x-orvanta-session', token);
  const cancel = new AbortController();
  const stop = () => cancel.abort();
  const timer = setTimeout(stop, answerDeadline);
  if (options?.signal?.aborted) stop();
  options?.signal?.addEventListener('abort', stop);
  try {
    const askedAt = Date.now();
    const response = await fetch(url, { ...options, headers, signal: cancel.signal });
    const isPage = response.headers.get('content-type')?.startsWith('text/html') === true;
    // A network that wants people to sign in answers with its own page, as if all were well.
    if (isPage && response.ok && String(url).startsWith(databaseAddress)) {
      throw new Error('Network request failed');
    }
    noteServerTime(response, askedAt);
    return response;
  } finally {
    clearTimeout(timer);
  }
};

/** The hosted project. Its own sign-in is not used: the session header says who asks. */
export const supabase = createClient(ORVANTA_SUPABASE_URL, ORVANTA_SUPABASE_PUBLISHABLE_KEY, {
  auth: { persistSession: false, autoRefreshToken: false, detectSessionInUrl: false },
  global: { fetch: orvantaSessionFetch },
  realtime: { transport: SessionSocket },
});

export default supabase;
