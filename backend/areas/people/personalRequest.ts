/*
 * Reads the JSON body of a signed-in person's request and looks up its fields by name. Who asks
 * comes from the session, not from the body.
 */
import type { Context } from 'hono';

import type { SignedIn } from '../accounts/session';
import { Refusal } from '../area';

const uuid = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i;

export interface PersonalRequest {
  /** Who asks, as the session says. */
  me: string;
  fields: Record<string, unknown>;
  text: (name: string) => string;
  /** The id of a person; a request without one is refused. */
  person: (name: string) => string;
}

export async function readRequest(context: Context<SignedIn>): Promise<PersonalRequest> {
  // A body that isn't JSON ends up as no fields, so it is `person` that refuses such a request.
  const body: unknown = await context.req.json().catch(() => null);
  const fields = Object.fromEntries(Object.entries(body ?? {}));
  // A missing or null field reads as '', and the number 5 as '5'.
  const text = (name: string) => String(fields[name] ?? '').trim();
  return {
    me: context.get('session').userId,
    fields,
    text,
    person(name) {
      const id = text(name);
      if (!uuid.test(id)) throw new Refusal(400, 'no_person', 'It is not clear who is meant.');
      return id;
    },
  };
}
