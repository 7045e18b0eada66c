import { getConnInfo } from '@hono/node-server/conninfo';
import { formatShort } from 'decoders';
import type { Context, Hono, MiddlewareHandler } from 'hono';
import { compress } from 'hono/compress';

import type { AnyPath, ApiPath, SentFile, Service } from '../../contract/api';
import type { Database } from '../hosted/database';
import { parseJson } from '../hosted/json';
import { Turns } from '../hosted/turns';
import { bodyOf, type Chunks, readForm } from '../hosted/uploads';
import { atMost, shortAnswer, usualBody } from '../limits';
import { readSession, type Session } from './account/session';
import { type Fields, isFields } from './fields';
import { Refusal } from './refusal';

/** Who asks, and what came with the request besides its fields. */
export interface Caller {
  /** The signed-in person's id. Empty, like the session, where nobody has to be signed in. */
  me: string;
  session: Session;
  /** Empty unless the path takes a file. It comes from the network while it is read. */
  file: { type: string; content: Chunks };
  header: (name: string) => string;
  /** Of the network that the request came from. */
  address: string;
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

/** No browser sends more requests to one server at a time. */
const requestsAtOnce = 6;

const shorten = compress({ threshold: shortAnswer });

const nobody: Session = { id: '', token: '', userId: '', expiresAt: '' };

export function answersOn(router: Hono, database: Database): Answer {
  // However many one phone sends, the others don't wait for them.
  const turns = new Turns((own) => own < requestsAtOnce);
  // Some addresses have many actions.
  const sessions = new WeakMap<Context, Promise<Session>>();
  const sessionOf = (context: Context): Promise<Session> => {
    const session =
      sessions.get(context) ?? readSession(database, context.req.header('authorization'));
    sessions.set(context, session);
    return session;
  };
  return (path, reply) => {
    const url = folders[path.service] + path.path;
    // Before a large body, as strangers could fill the memory.
    if (!path.isAnonymous && path.maxBody > usualBody) {
      router.on(path.method, url, async (context, next) => {
        await sessionOf(context);
        await next();
      });
    }
    const limit = path.upload ? noLimit : atMost(path.maxBody);
    router.on(path.method, url, shorten, limit, async (context, next) => {
      const { fields, file } = await readRequest(context, path);
      if (path.action && fields.action !== path.action) return next();
      const session = path.isAnonymous ? nobody : await sessionOf(context);
      const request = path.request.decode(fields);
      if (!request.ok) throw unreadable(formatShort(request.error));
      const header = (name: string) => context.req.header(name) ?? '';
      const caller = { me: session.userId, session, file, header, address: addressOf(context) };
      const sender = session.token || caller.address;
      const replied = await turns.take(sender, () => reply(request.value, caller));
      return writeReply(context, path, replied);
    });
  };
}

/** The server also asks itself, without a network: then it is empty. */
export const addressOf = (context: Context) =>
  (context.env && getConnInfo(context).remote.address) ?? '';

async function* nothing(): Chunks {}

/** Files are limited while they are read. */
const noLimit: MiddlewareHandler = (_context, next) => next();

const unreadable = (reason: string) =>
  new Refusal(400, 'bad_request', 'The request could not be read.', { reason });

async function readRequest(
  { req }: Context,
  { fieldsIn, upload, maxBody }: AnyPath,
): Promise<Pick<Caller, 'file'> & { fields: Fields }> {
  if (fieldsIn === 'form') {
    const { fields, ...file } = await readForm(req, maxBody);
    return { fields: { ...fields, ...req.param() }, file };
  }
  const fields = fieldsIn === 'body' ? parseJson((await req.text()) || '{}') : req.query();
  if (!isFields(fields)) throw unreadable('The body is no object.');
  const content = upload ? bodyOf(req, maxBody) : nothing();
  const type = req.header('content-type') ?? '';
  return { fields: { ...fields, ...req.param() }, file: { type, content } };
}

function writeReply(context: Context, { envelope }: AnyPath, reply: unknown) {
  if (envelope === 'file') {
    const { bytes, type } = reply as SentFile;
    return context.body(new Uint8Array(bytes), 200, { 'content-type': type });
  }
  const content =
    envelope === 'none'
      ? (reply ?? {})
      : { ok: true, ...(envelope === 'data' ? { data: reply } : (reply as object)) };
  const text = JSON.stringify(content);
  // With its length, a short answer is sent as it is: compressed, it would be longer.
  const length = String(Buffer.byteLength(text));
  return context.body(text, 200, { 'content-type': 'application/json', 'content-length': length });
}
