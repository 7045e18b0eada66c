import { formatShort } from 'decoders';
import type { Context, Hono } from 'hono';
import { bodyLimit } from 'hono/body-limit';

import { type ApiPath, isWithoutBody, type Service } from '../../contract/api';
import type { Database } from '../hosted/database';
import { readSession, type Session } from './account/session';
import { Refusal } from './area';
import { isFields } from './fields';

export interface Caller {
  /** The signed-in person's id. Empty where nobody has to be signed in. */
  me: string;
  session?: Session;
}

/** Nothing has to be returned where the reply has no fields. */
type Answered<Reply> = object extends Reply ? Reply | void : Reply;

/** Answers a path of `contract/` with what `reply` returns. The request fits its schema. */
export type Answer = <Request extends object, Reply>(
  path: ApiPath<Request, Reply>,
  reply: (request: Request, caller: Caller) => Promise<Answered<Reply>>,
) => void;

const folders: Record<Service, string> = {
  api: '/api',
  media: '/api/media',
  kelbo: '/api/media/kelbo/v1',
  cards: '/api/media/bcg',
  functions: '/functions/v1',
};

const tooLarge = () => {
  throw new Refusal(413, 'too_large', 'This is too large to be sent.');
};

export const answersOn =
  (router: Hono, database: Database): Answer =>
  (path, reply) => {
    const { method, service, maxBody, action, envelope, isAnonymous } = path;
    const limit = bodyLimit({ maxSize: maxBody, onError: tooLarge });
    router.on(method, folders[service] + path.path, limit, async (context, next) => {
      const given = await readFields(context, isWithoutBody(method));
      if (action && given.action !== action) return next();
      const session = isAnonymous
        ? undefined
        : await readSession(database, context.req.header('authorization'));
      const request = path.request.decode(given);
      if (!request.ok) throw unreadable(formatShort(request.error));
      const answer = await reply(request.value, { me: session?.userId ?? '', session });
      if (envelope === 'none') return context.json(answer ?? {});
      return context.json({ ok: true, ...(envelope === 'data' ? { data: answer } : answer) });
    });
  };

const unreadable = (reason: string) =>
  new Refusal(400, 'bad_request', 'The request could not be read.', { reason });

async function readFields({ req }: Context, isInAddress: boolean) {
  const json = isInAddress ? '' : await req.text();
  const body: unknown = json ? JSON.parse(json) : {};
  if (!isFields(body)) throw unreadable('The body is no object.');
  return { ...(isInAddress && req.query()), ...body, ...req.param() };
}
