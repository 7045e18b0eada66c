import { formatShort } from 'decoders';

import { lateText, noConnectionText } from '@/base/alerts/userFacingError';
import { withSignal } from '@/base/async';
import { fieldsOf, textOf } from '@/base/fields';
import type { AnyPath, ApiPath } from '@/contract/api';
import { type SendOptions, type ServerReply, sendRequest } from './askRequest';
import { ServerRefusal } from './requestErrors';

interface AskOptions extends SendOptions {
  /** The message if the server gives none, perhaps by its status. */
  failure?: string | ((status: number) => string);
  /** Cancels the request. */
  signal?: AbortSignal;
}

/** A request without fields can be left out. */
type Asked<Request> = object extends Request
  ? [request?: Request, options?: AskOptions]
  : [request: Request, options?: AskOptions];

const cancelled = 'The request was cancelled.';
const unreadable = 'Orvanta’s answer could not be read. A newer version of the app may help.';

/**
 * Asks a path of `contract/` as the signed-in person. Throws a `ServerRefusal` when the server says no,
 * and another error when it can't be reached. People can read both.
 */
export async function ask<Request extends object, Reply>(
  path: ApiPath<Request, Reply>,
  ...[request, options = {}]: Asked<Request>
): Promise<Reply> {
  return readReply(path, await reach(path, request ?? {}, options), options.failure);
}

/** Asks for what changes rarely. Null if the answer is still the one that came with this `etag`. */
export async function askIfChanged<Reply>(path: ApiPath<object, Reply>, etag: string) {
  const headers: Record<string, string> = etag ? { 'If-None-Match': etag } : {};
  const answer = await reach(path, {}, { headers });
  if (answer.status === 304) return null;
  return { reply: readReply(path, answer), etag: answer.etag ?? '' };
}

function readReply<Reply>(
  path: ApiPath<object, Reply>,
  { isOk, status, content }: ServerReply,
  failure: AskOptions['failure'] = 'Orvanta could not do this. Try again.',
): Reply {
  const fields = fieldsOf(content);
  const mustSaySo = path.envelope === 'fields' || path.envelope === 'data';
  if (!isOk || (mustSaySo ? fields.ok !== true : fields.ok === false)) {
    const usual = typeof failure === 'string' ? failure : failure(status);
    const message = textOf(fields.detail) || textOf(fields.error) || usual;
    throw new ServerRefusal(message, textOf(fields.code), status, fields);
  }
  const reply = path.reply.decode(path.envelope === 'data' ? fields.data : content);
  if (reply.ok) return reply.value;
  // For developers: it names what doesn't fit, without the values.
  const cause = `${path.method} ${path.path}: ${formatShort(reply.error)}`;
  throw new Error(unreadable, { cause });
}

const reach = (
  path: AnyPath,
  request: object,
  { signal: caller, onProgress, ...options }: AskOptions,
) =>
  withSignal(
    (signal, beginAnew) => {
      const progress = (share: number) => {
        beginAnew();
        onProgress?.(share);
      };
      return sendRequest(path, request, { ...options, onProgress: progress }, signal).catch(() => {
        throw new Error(caller?.aborted ? cancelled : noConnectionText);
      });
    },
    path.deadline,
    lateText,
    caller,
  );
