import { type Decoder, type DecoderType, define, isDecoder, object, unknown } from 'decoders';

type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/** Services have addresses of their own. "functions" are the edge functions of the hosted project. */
export type Service = 'api' | 'media' | 'kelbo' | 'cards' | 'functions';

/**
 * How a reply is wrapped: as `{ ok: true, …reply }`, as `{ ok: true, data: reply }`, or not at all. A
 * refusal is always `{ error, code }` with a status outside the 200s.
 */
export type Envelope = 'fields' | 'data' | 'none';

/** The fields of an object, such as `{ name: string, age: optional(integer) }`. */
type Shape = Record<string, Decoder<unknown>>;
type Described = Shape | Decoder<unknown>;

type None = Record<never, never>;

type ValueOf<Given> =
  Given extends Decoder<infer Value>
    ? Value
    : Given extends Shape
      ? DecoderType<ReturnType<typeof object<Given>>>
      : never;

interface Conditions {
  service: Service;
  envelope: Envelope;
  /** In milliseconds, until the app gives up and cancels the request. */
  deadline: number;
  /** In bytes. The server reads no larger request. */
  maxBody: number;
  /** Whether people may ask who aren't signed in. */
  isAnonymous: boolean;
}

interface Details<Request, Reply> extends Partial<Conditions> {
  request?: Request;
  reply?: Reply;
  /** Tells apart what several paths of one address do. It is sent as the field `action`. */
  action?: string;
}

/** What app and server say to each other at one address. Both check it. */
export interface ApiPath<Request, Reply> extends Conditions {
  method: Method;
  /** Parts such as `:id` are filled from the request's field of that name. */
  path: string;
  action?: string;
  request: Decoder<Request>;
  reply: Decoder<Reply>;
}

export type RequestOf<Path extends { request: Decoder<unknown> }> = DecoderType<Path['request']>;
export type ReplyOf<Path extends { reply: Decoder<unknown> }> = DecoderType<Path['reply']>;

const usual: Conditions = {
  service: 'api',
  envelope: 'fields',
  deadline: 15_000,
  maxBody: 100_000,
  isAnonymous: false,
};

/** Requests with these have no body: their fields are in the address. */
export const isWithoutBody = (method: Method): boolean => method === 'GET' || method === 'DELETE';

/** For paths with something in common: `const kelboPath = pathsWith({ service: 'kelbo' })`. */
export const pathsWith =
  (common: Partial<Conditions>) =>
  <Request extends Described = None, Reply extends Described = None>(
    address: `${Method} /${string}`,
    { request, reply, ...own }: Details<Request, Reply> = {},
  ): ApiPath<ValueOf<Request>, ValueOf<Reply>> => {
    const [method, path] = address.split(' ') as [Method, string];
    return {
      ...usual,
      ...common,
      ...own,
      method,
      path,
      request: decoderOf(request, isWithoutBody(method)),
      reply: decoderOf(reply),
    };
  };

/**
 * A path of the API:
 *
 * `apiPath('POST /push/notes/:id', { request: { id: uuid, text: string }, reply: { savedAt: string } })`
 */
export const apiPath = pathsWith({});

function decoderOf<Given extends Described>(given?: Given, isInAddress = false) {
  const fields = isDecoder(given) ? {} : { ...(given as Shape) };
  if (isInAddress) for (const name in fields) fields[name] = fromText(fields[name] ?? unknown);
  return (isDecoder(given) ? given : object(fields)) as Decoder<ValueOf<Given>>;
}

/** An address only holds texts. What is none stands there as JSON. */
const fromText = <Value>(decoder: Decoder<Value>): Decoder<Value> =>
  define((value) => {
    const result = decoder.decode(value);
    if (result.ok || typeof value !== 'string') return result;
    const parsed = decoder.decode(parse(value));
    return parsed.ok ? parsed : result;
  });

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** The old form, whose fields only the compiler checks. Write new paths with `apiPath`. */
export const uncheckedPath = <Request extends object = object, Reply extends object = object>(
  method: Method,
  path: string,
): ApiPath<Request, Reply> => {
  const { request, reply, ...conditions } = apiPath(`${method} /`);
  return { ...conditions, path, request: unchecked(), reply: unchecked() };
};

const unchecked = <Value>() => unknown as Decoder<Value>;
