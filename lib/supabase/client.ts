import { createClient } from '@supabase/supabase-js';

import { BACKEND_CLIENT_KEY, ORVANTA_DATABASE_URL } from '@/config/environment';
import { sessionToken } from '../session/headers';
import { SessionSocket } from './sessionSocket';

export const ORVANTA_SUPABASE_URL = ORVANTA_DATABASE_URL;
export const ORVANTA_SUPABASE_PUBLISHABLE_KEY = BACKEND_CLIENT_KEY;

/** Sends each request with the session of that moment, whatever the caller has set. */
export const orvantaSessionFetch: typeof fetch = (url, options) => {
  const token = sessionToken();
  if (!token) return fetch(url, options);
  const headers = new Headers(options?.headers);
  headers.set('x-orvanta-session', token);
  return fetch(url, { ...options, headers });
};

/** The hosted project. Its own sign-in is not used: the session header says who asks. */
export const supabase = createClient(ORVANTA_SUPABASE_URL, ORVANTA_SUPABASE_PUBLISHABLE_KEY, {
  auth: { persistSession: false, autoRefreshToken: false, detectSessionInUrl: false },
  global: { fetch: orvantaSessionFetch },
  realtime: { transport: SessionSocket },
});

export default supabase;
