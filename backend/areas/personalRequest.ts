import type { Context } from 'hono';

import type { SignedIn } from './account/session';
import { Refusal } from './area';
import { fieldsOf, textOf, uuid } from './fields';

interface PersonalRequest {
  /** Who asks, as the session says. */
  me: string;
  fields: Record<string, unknown>;
  text: (name: string) => string;
  texts: (name: string) => string[];
  /** The id of a person; a request without one is refused. */
  person: (name: string) => string;
}

/** For endpoints behind `requireSession`. */
export async function readRequest(context: Context<SignedIn>): Promise<PersonalRequest> {
  const fields = fieldsOf(await context.req.json().catch(() => null));
  const text = (name: string) => textOf(fields[name]);
  return {
    me: context.get('session').userId,
    fields,
    text,
    texts: (name) => [fields[name]].flat().map(textOf),
    person(name) {
      const id = text(name);
      if (!uuid.test(id)) throw new Refusal(400, 'no_person', 'It is not clear who is meant.');
      return id;
    },
  };
}
