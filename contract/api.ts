import {
  type Decoder,
  type DecoderType,
  define,
  instanceOf,
  isDecoder,
  object,
  string,
  unknown,
} from 'decoders';

type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';

/** Services have addresses of their own. "functions" are the edge functions of the hosted project. */
export type Service = 'api' | 'media' | 'kelbo' | 'cards' | 'functions';

/**
 * How a reply is wrapped: as `{ ok: true, …reply }`, as `{ ok: true, data: reply }`, or not at all.
 * Files come as they are. A refusal is always `{ error, code }` with a status outside the 200s.
 */
export type Envelope = 'fields' | 'data' | 'none' | 'file';

/** The fields of an object, such as `{ name: string, age: optional(integer) }`. */
type Shape = Record<string, Decoder<unknown>>;
type Described = Shape | Decoder<unknown>;

type None = Record<never, never>;

/** The type of what a schema, or the fields of an object, describe. */
export type ValueOf<Given> =
  Given extends Decoder<infer Value>
    ? Value
    : Given extends Shape
      ? DecoderType<ReturnType<typeof object<Given>>>
      : never;

export interface SentFile {
  bytes: Uint8Array;
  /** Such as "image/png". */
  type: string;
}

/** For replies that are a file: `reply: file`. */
export const file: Decoder<SentFile> = object({ bytes: instanceOf(Uint8Array), type: string });

interface Conditions {
  service: Service;
  envelope: Envelope;
  /** In milliseconds, until the app cancels the request. While a file goes out, it begins anew. */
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
  /**
   * The request brings a file: as the part "file" of a form whose other parts are the fields, or as the
   * whole body, with the fields in the address.
   */
  upload?: 'form' | 'body';
}

/** What app and server say to each other at one address. Both check it. */
export interface ApiPath<Request, Reply> extends Conditions {
  method: Method;
  /** Parts such as `:id` are filled from the request's field of that name. */
  path: string;
  fieldsIn: 'address' | 'body' | 'form';
  action?: string;
  upload?: 'form' | 'body';
  request: Decoder<Request>;
  reply: Decoder<Reply>;
}

export type AnyPath = ApiPath<object, unknown>;
export type RequestOf<Path extends { request: Decoder<unknown> }> = DecoderType<Path['request']>;
export type ReplyOf<Path extends { reply: Decoder<unknown> }> = DecoderType<Path['reply']>;

const usual: Conditions = {
  service: 'api',
  envelope: 'fields',
  deadline: 15_000,
  maxBody: 100_000,
  isAnonymous: false,
};

/** For paths with something in common: `const kelboPath = pathsWith({ service: 'kelbo' })`. */
export const pathsWith =
  (common: Partial<Conditions>) =>
  <Request extends Described = None, Reply extends Described = None>(
    address: `${Method} /${string}`,
    { request, reply, ...own }: Details<Request, Reply> = {},
  ): ApiPath<ValueOf<Request>, ValueOf<Reply>> => {
    const [method, path] = address.split(' ') as [Method, string];
    const hasBody = method !== 'GET' && method !== 'DELETE' && own.upload !== 'body';
    const fieldsIn = hasBody ? (own.upload ?? 'body') : 'address';
    return {
      ...usual,
      ...common,
      ...(isFile(reply) && { envelope: 'file' }),
      ...own,
      method,
      path,
      fieldsIn,
      request: decoderOf(request, fieldsIn !== 'body'),
      // Where nothing is described, nothing is read.
      reply: reply ? decoderOf(reply) : (unknown as Decoder<ValueOf<Reply>>),
    };
  };

/**
 * A path of the API:
 *
 * `apiPath('POST /push/notes/:id', { request: { id: uuid, text: string }, reply: { savedAt: string } })`
 */
export const apiPath = pathsWith({});

const isFile = (reply: unknown) => reply === file;

function decoderOf<Given extends Described>(given?: Given, isText = false) {
  const fields = isDecoder(given) ? {} : { ...(given as Shape) };
  if (isText) for (const name in fields) fields[name] = fromText(fields[name] ?? unknown);
  return (isDecoder(given) ? given : object(fields)) as Decoder<ValueOf<Given>>;
}

/** Addresses and forms only hold texts. What is none stands there as JSON. */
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
