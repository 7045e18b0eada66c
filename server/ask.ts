import { textOf } from '@/base/fields';
import type { ApiPath } from '@/contract/api';
import type { ArgumentsOf, Procedure, SqlParameters } from '@/contract/procedures';
import { askAsUser } from './askApi';
import { supabase } from './client';
import { requireOrvantaSessionToken } from './headers';

/** The server refused the request. The message is for people. */
export class ServerRefusal extends Error {
  constructor(
    message: string,
    readonly code: string,
  ) {
    super(message);
  }
}

interface AskOptions {
  /** The message if the server gives none. */
  failure?: string;
  /** In milliseconds. */
  deadline?: number;
}

/** Fills the path's `:fields` from the request. Returns the remaining ones as well. */
export function fillPath(path: string, request: object) {
  const fields = new Map<string, unknown>(Object.entries(request));
  const address = path.replace(/:(\w+)/g, (_part, name: string) => {
    const value = encodeURIComponent(String(fields.get(name)));
    fields.delete(name);
    return value;
  });
  return { address, rest: Object.fromEntries(fields) };
}

/** Asks a path of `contract/` as the signed-in person. */
export async function ask<Request extends object, Reply extends object>(
  { method, path, service }: ApiPath<Request, Reply>,
  request: Request,
  { failure = 'Orvanta could not do this. Try again.', deadline }: AskOptions = {},
): Promise<Reply> {
  const { address, rest } = fillPath(path, request);
  const values = Object.entries(rest).map(([name, value]) => [name, String(value)]);
  const query = method === 'GET' && values.length ? `?${new URLSearchParams(values)}` : '';
  const body = method === 'GET' ? undefined : rest;
  const reply = await askAsUser(address + query, { method, body, deadline, service });
  if (reply.isOk) return reply.fields as Reply;
  throw new ServerRefusal(textOf(reply.fields.error) || failure, textOf(reply.fields.code));
}

/** Calls a procedure of `contract/`. The session is added if it needs one. */
export async function call<Parameters extends SqlParameters, Result>(
  { name, parameters }: Procedure<Parameters, Result>,
  given: Omit<ArgumentsOf<Parameters>, 'p_session_token'>,
): Promise<Result> {
  const session = 'p_session_token' in parameters && {
    p_session_token: requireOrvantaSessionToken(),
  };
  const { data, error } = await supabase.rpc(name, { ...session, ...given });
  if (error) throw new ServerRefusal(error.message, error.code);
  return data as Result;
}
