import { fieldsOf } from '@/base/fields';
import {
  BACKEND_CLIENT_KEY,
  ORVANTA_API_URL,
  ORVANTA_BCG_URL,
  ORVANTA_DATABASE_URL,
  ORVANTA_KELBO_URL,
  ORVANTA_MEDIA_URL,
} from '@/config/environment';
import type { AnyPath, SentFile, Service } from '@/contract/api';
import { sendBytes } from '@/platform/network/byteUpload';
import { sendFile } from '@/platform/network/fileUpload';
import type { FileToUpload, UploadReply } from '@/platform/network/fileUpload.types';
import { noteServerTime } from './clock';
import { sessionToken } from './sessionToken';

export interface SendOptions {
  /** Of another session than the signed-in person's. */
  token?: string;
  headers?: Record<string, string>;
  /** For paths that take one: a file of the phone in a form, or bytes as the whole body. */
  file?: FileToUpload | SentFile;
  /** Gets the share of the file that has gone out, from 0 to 1. */
  onProgress?: (share: number) => void;
}

export interface ServerReply {
  isOk: boolean;
  status: number;
  /** Undefined for what isn't JSON. */
  content: unknown;
  /** Tells apart the versions of an answer, where the server names them. */
  etag?: string;
}

/** In letters. What is longer may take longer than a path's deadline, and tells how far it has got. */
const longBody = 50_000;

const urls: Record<Service, string> = {
  api: ORVANTA_API_URL,
  media: ORVANTA_MEDIA_URL,
  kelbo: ORVANTA_KELBO_URL,
  cards: ORVANTA_BCG_URL ?? '',
  functions: `${ORVANTA_DATABASE_URL}/functions/v1`,
};

/** Sends a request for `ask`, whatever the answer is. Rejects without a connection. */
export async function sendRequest(
  path: AnyPath,
  request: object,
  options: SendOptions,
  signal: AbortSignal,
): Promise<ServerReply> {
  const { method, service, action, fieldsIn, envelope } = path;
  const { address, rest } = fillPath(path.path, request);
  const url = urls[service] + address + (fieldsIn === 'address' ? queryOf(rest) : '');
  const headers = headersFor(path, options);
  if (path.upload) return sendUpload(url, path, rest, { ...options, headers }, signal);
  const body = fieldsIn === 'body' ? JSON.stringify({ ...rest, ...(action && { action }) }) : null;
  if (body !== null) headers['Content-Type'] = 'application/json';
  if (body && body.length > longBody && envelope !== 'file') {
    const { onProgress } = options;
    return replyOf(await sendBytes(url, body, { method, headers, onProgress, signal }));
  }
  const askedAt = Date.now();
  const response = await fetch(url, {
    method,
    headers,
    body,
    signal,
    // The session is for this server only.
    redirect: 'error',
  });
  noteServerTime(response, askedAt);
  const type = response.headers.get('content-type')?.split(';')[0]?.trim() ?? '';
  if (!response.ok || envelope !== 'file' || type === 'text/html') {
    return { ...(await replyOf(response)), etag: response.headers.get('etag') ?? '' };
  }
  const bytes = new Uint8Array(await response.arrayBuffer());
  return { isOk: true, status: response.status, content: { bytes, type } };
}

/** Only the server itself can say that it worked: a network that wants people to sign in shows its own page. */
async function replyOf(reply: UploadReply): Promise<ServerReply> {
  const text = await reply.text();
  const content = parse(text);
  if (reply.ok && text && content === undefined) throw new Error('Network request failed');
  return { isOk: reply.ok, status: reply.status, content };
}

function headersFor(
  { service, isAnonymous }: AnyPath,
  { token, headers }: SendOptions,
): Record<string, string> {
  const session = token ?? (isAnonymous ? '' : sessionToken());
  return {
    ...(session && { Authorization: `Bearer ${session}` }),
    ...(service === 'functions' && { apikey: BACKEND_CLIENT_KEY }),
    ...headers,
  };
}

async function sendUpload(
  url: string,
  { method }: AnyPath,
  fields: object,
  { file, headers = {}, onProgress }: SendOptions,
  signal: AbortSignal,
): Promise<ServerReply> {
  if (!file) throw new Error('There is no file to send.');
  const upload = { method, headers, onProgress, signal };
  const reply =
    'uri' in file
      ? await sendFile(url, file, { ...upload, fields: textsOf(fields) })
      : await sendBytes(url, file.bytes, {
          ...upload,
          headers: { 'Content-Type': file.type, ...headers },
        });
  return replyOf(reply);
}

/** Fills the path's `:fields` from the request. Returns the remaining ones as well. */
function fillPath(path: string, request: object) {
  const rest = { ...fieldsOf(request) };
  const address = path.replace(/:(\w+)/g, (_part, name: string) => {
    const value = encodeURIComponent(String(rest[name]));
    delete rest[name];
    return value;
  });
  return { address, rest };
}

/** Addresses and forms only hold texts. What is none stands there as JSON. */
const textsOf = (fields: object): Record<string, string> =>
  Object.fromEntries(
    Object.entries(fields)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([name, value]) => [name, typeof value === 'string' ? value : JSON.stringify(value)]),
  );

function queryOf(fields: object): string {
  const query = new URLSearchParams(textsOf(fields)).toString();
  return query && `?${query}`;
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
