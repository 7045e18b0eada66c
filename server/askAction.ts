import { withSignal } from '@/base/async';
import { fieldsOf, textOf } from '@/base/fields';
import { BACKEND_CLIENT_KEY, ORVANTA_DATABASE_URL } from '@/config/environment';
import { requireOrvantaAuthHeaders } from './headers';

type Actions<Names> = { [Name in keyof Names]: { request: object; reply: object } };

interface ActionOptions {
  /** The message if the server gives none, instead of the usual one. */
  failure?: string;
  /** In milliseconds. */
  deadline?: number;
}

/**
 * For an edge function that does several things: returns how to ask it for one of them, as the
 * signed-in person.
 */
export const actionsOf =
  <Names extends Actions<Names>>(functionName: string, usualFailure: string) =>
  <Name extends keyof Names>(
    action: Name,
    request: Names[Name]['request'],
    { failure = usualFailure, deadline = 15_000 }: ActionOptions = {},
  ): Promise<Names[Name]['reply']> => {
    const headers = {
      ...requireOrvantaAuthHeaders(),
      apikey: BACKEND_CLIENT_KEY,
      'Content-Type': 'application/json',
    };
    const body = JSON.stringify({ ...request, action });
    const send = async (signal: AbortSignal) => {
      const address = `${ORVANTA_DATABASE_URL}/functions/v1/${functionName}`;
      const response = await fetch(address, { method: 'POST', headers, body, signal });
      const reply = fieldsOf(await response.json().catch(() => null));
      if (!response.ok || reply.ok === false) throw new Error(textOf(reply.error) || failure);
      return reply;
    };
    return withSignal(send, deadline, failure);
  };
