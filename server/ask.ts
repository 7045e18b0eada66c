import { formatShort } from 'decoders';

import { withSignal } from '@/base/async';
import { fieldsOf, textOf } from '@/base/fields';
import {
  BACKEND_CLIENT_KEY,
  ORVANTA_API_URL,
  ORVANTA_BCG_URL,
  ORVANTA_DATABASE_URL,
  ORVANTA_KELBO_URL,
  ORVANTA_MEDIA_URL,
} from '@/config/environment';
import { type ApiPath, isWithoutBody, type Service } from '@/contract/api';
import { noteServerTime } from './clock';
import { sessionToken } from './headers';
import { ServerRefusal } from './requestErrors';

interface AskOptions {
  /** The message if the server gives none. */
  failure?: string;
  /** Of another session than the signed-in person's. */
  token?: string;
}

/** A request without fields can be left out. */
type Asked<Request> = object extends Request
  ? [request?: Request, options?: AskOptions]
  : [request: Request, options?: AskOptions];

const urls: Record<Service, string> = {
  api: ORVANTA_API_URL,
  media: ORVANTA_MEDIA_URL,
  kelbo: ORVANTA_KELBO_URL,
  cards: ORVANTA_BCG_URL ?? '',
  functions: `${ORVANTA_DATABASE_URL}/functions/v1`,
};

const unreachable = 'Orvanta can’t be reached. Check your connection and try again.';
const late = 'Orvanta did not answer in time. Check your connection and try again.';
const unreadable = 'Orvanta’s answer could not be read. A newer version of the app may help.';

/**
 * Asks a path of `contract/` as the signed-in person. Throws a `ServerRefusal` when the server says no,
 * and another error when it can't be reached. People can read both.
 */
export async function ask<Request extends object, Reply>(
  path: ApiPath<Request, Reply>,
  ...[request, options = {}]: Asked<Request>
): Promise<Reply> {
  const { failure = 'Orvanta could not do this. Try again.' } = options;
  const token = options.token ?? (path.isAnonymous ? '' : sessionToken());
  const { status, isOk, content } = await withSignal(
    (signal) => send(path, request ?? {}, token, signal),
    path.deadline,
    late,
  );
  const fields = fieldsOf(content);
  const saysOk = path.envelope === 'none' ? fields.ok !== false : fields.ok === true;
  if (!isOk || !saysOk) {
    const message = textOf(fields.error) || textOf(fields.detail) || failure;
    throw new ServerRefusal(message, textOf(fields.code), status, fields);
  }
  const reply = path.reply.decode(path.envelope === 'data' ? fields.data : content);
  if (reply.ok) return reply.value;
  // For developers: it names what doesn't fit, without the values.
  const cause = `${path.method} ${path.path}: ${formatShort(reply.error)}`;
  throw new Error(unreadable, { cause });
}

async function send<Request extends object>(
  { method, path, service, action }: ApiPath<Request, unknown>,
  request: Request,
  token: string,
  signal: AbortSignal,
) {
  const { address, rest } = fillPath(path, request);
  const query = isWithoutBody(method) ? queryOf(rest) : '';
  const body = isWithoutBody(method) ? undefined : JSON.stringify({ ...rest, action });
  const headers = {
    ...(body && { 'Content-Type': 'application/json' }),
    ...(token && { Authorization: `Bearer ${token}` }),
    ...(service === 'functions' && { apikey: BACKEND_CLIENT_KEY }),
  };
  const askedAt = Date.now();
  try {
    const response = await fetch(urls[service] + address + query, {
      method,
      headers,
      body,
      signal,
      // The session is for this server only.
      redirect: 'error',
    });
    noteServerTime(response, askedAt);
    const text = await response.text();
    return { isOk: response.ok, status: response.status, content: parse(text) };
  } catch {
    throw new Error(unreachable);
  }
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

/** Texts stand in an address as they are, anything else as JSON. */
function queryOf(fields: object): string {
  const values = Object.entries(fields).flatMap(([name, value]) => {
    if (value === undefined || value === null) return [];
    return [[name, typeof value === 'string' ? value : JSON.stringify(value)]];
  });
  return values.length ? `?${new URLSearchParams(values)}` : '';
}

/** Undefined for what isn't JSON. */
function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
