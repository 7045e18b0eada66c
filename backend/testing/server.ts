import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import WebSocket from 'ws';

import { runDevActionAt } from './devActions';

export function serverAddress(): string {
  const address = process.env.TEST_SERVER_ADDRESS;
  if (!address) throw new Error('The local server has not been started for this test.');
  return address;
}

export interface Person {
  id: string;
  token: string;
  phone: string;
  client: SupabaseClient;
}

/** A new account, with the app's database client. */
export async function signUpPerson(name: string): Promise<Person> {
  const { id, token, phone } = await runDevAction<Person>('accounts/create', '', name);
  return { id, token, phone, client: createHostedClient(token) };
}

/** Presses a button of the development page. */
export const runDevAction = <Result>(action: string, key: string, text?: string) =>
  runDevActionAt<Result>(serverAddress(), action, key, text);

/** What the server has sent to phones, the newest first. The details also tell how. */
export async function sentPushes(): Promise<{ data: Record<string, string>; details: string }[]> {
  const response = await fetch(`${serverAddress()}/dev/pushes`);
  const rows = (await response.json()) as { details: string }[];
  return rows.map(({ details }) => ({
    data: JSON.parse(details.slice(details.indexOf('{'))),
    details,
  }));
}

/** What the phones of one person got, the newest first. */
export async function pushesTo({ id }: Pick<Person, 'id'>): Promise<Record<string, string>[]> {
  const pushes = await sentPushes();
  return pushes.map(({ data }) => data).filter((data) => data.recipientOvUserId === id);
}

/** Asks the API, as a signed-in person if there is a token. */
export async function askApi(
  path: string,
  { token = '', body }: { token?: string; body?: object },
) {
  const response = await fetch(`${serverAddress()}/api${path}`, {
    method: body ? 'POST' : 'GET',
    headers: {
      ...(token && { authorization: `Bearer ${token}` }),
      ...(body && { 'content-type': 'application/json' }),
    },
    body: body && JSON.stringify(body),
  });
  return { status: response.status, reply: (await response.json()) as Record<string, unknown> };
}

/** The first message of a socket, with the session. */
export const sessionFrame = (token: string) =>
  JSON.stringify([null, null, 'phoenix', 'session', { token }]);

/** Node 20 has no WebSocket. Like the app's, this one sends the session first. */
const socketOf = (token: string) =>
  class extends WebSocket {
    constructor(address: string) {
      super(address);
      this.once('open', () => this.send(sessionFrame(token)));
    }
  };

export function createHostedClient(token = ''): SupabaseClient {
  return createClient(serverAddress(), 'any key will do', {
    auth: { persistSession: false, autoRefreshToken: false },
    global: { headers: { 'x-orvanta-session': token } },
    realtime: { transport: socketOf(token) as never },
  });
}
