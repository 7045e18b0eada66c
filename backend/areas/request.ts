/*
 * Merges path, query and body of a request into one set of unchecked fields, and reads them as
 * text, as lists or as a person's id. The overloads promise `me` only for a context with a
 * session; the code behind them is the same.
 */
import type { Context } from 'hono';

import type { SignedIn } from './account/session';
import { Refusal } from './area';
import { type Fields, isFields, isUuid, textOf } from './fields';

/** The request's fields from path, query and body, not checked yet. */
export interface ApiRequest<Request extends object = Fields> {
  fields: { [Name in keyof Request]?: unknown };
  text: (name: keyof Request & string) => string;
  texts: (name: keyof Request & string) => string[];
  /** A person's id. Refuses the request without one. */
  person: (name: keyof Request & string) => string;
}

export interface PersonalRequest<Request extends object = Fields> extends ApiRequest<Request> {
  /** The signed-in person's id. */
  me: string;
}

export function readRequest<Request extends object = Fields>(
  context: Context<SignedIn>,
): Promise<PersonalRequest<Request>>;
export function readRequest(context: Context): Promise<ApiRequest>;
export async function readRequest(context: Context): Promise<PersonalRequest> {
  const json = await context.req.text();
  // An empty body counts as no fields, so requests that have only a path and a query get through.
  const body: unknown = json ? JSON.parse(json) : {};
  if (!isFields(body)) throw new Refusal(400, 'bad_request', 'The request could not be read.');
  // The later spread wins: path over body over query. With `id` in all three, the one from the
  // path counts.
  const fields: Fields = { ...context.req.query(), ...body, ...context.req.param() };
  const text = (name: string) => textOf(fields[name]);
  return {
    me: context.get('session')?.userId,
    fields,
    text,
    // `flat` reads a single value like a list of one: 'a' gives one text, ['a', 'b'] gives two. A
    // missing field also gives one entry, not an empty list.
    texts: (name) => [fields[name]].flat().map(textOf),
    person(name) {
      const id = text(name);
      if (!isUuid(id)) throw new Refusal(400, 'no_person', 'It is not clear who is meant.');
      return id;
    },
  };
}
