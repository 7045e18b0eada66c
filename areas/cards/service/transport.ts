import { fieldsOf, firstText } from '@/base/fields';
import { IS_ORVANTA_PRODUCTION, ORVANTA_BCG_URL } from '@/config/environment';
import type { ApiPath } from '@/contract/api';
import { BCG_ID_PATTERN } from '@/contract/cards/document';
import { fillPath } from '@/server/ask';
import { requireOrvantaSessionToken } from '@/server/headers';

const baseUrl = ORVANTA_BCG_URL ?? '';

/** This device itself, and the computer that an emulator runs on. */
const ownAddress = /^http:\/\/(localhost|127(\.\d{1,3}){3}|\[::1\]|10\.0\.2\.2)(:\d+)?(\/|$)/;

/** Whether this build may speak with a card service: cards go over the air encrypted, or not at all. */
export const BCG_AVAILABLE: boolean =
  baseUrl.startsWith('https://') || (!IS_ORVANTA_PRODUCTION && ownAddress.test(baseUrl));

export function checkCardId(id: string): string {
  if (!BCG_ID_PATTERN.test(id)) throw new Error('Invalid card identifier');
  return id;
}

function authorization(): { Authorization: string } {
  if (!BCG_AVAILABLE) throw new Error('BCG secure development API has not been configured.');
  return { Authorization: `Bearer ${requireOrvantaSessionToken()}` };
}

interface Sent {
  method?: string;
  /** Bytes go as they are, anything else as JSON. */
  body?: object;
  headers?: Record<string, string>;
}

/** Sends a request as the signed-in person, and hands back whatever the card service answers. */
export async function send(
  address: string,
  { method = 'GET', body, headers }: Sent = {},
): Promise<Response> {
  const isRaw = body instanceof Uint8Array;
  return fetch(baseUrl + address, {
    method,
    headers: {
      ...authorization(),
      ...(body && !isRaw && { 'Content-Type': 'application/json' }),
      ...headers,
    },
    body: isRaw ? (body as Uint8Array<ArrayBuffer>) : body && JSON.stringify(body),
  });
}

/** Throws what the service says about a refusal. */
export async function requireSuccess(response: Response): Promise<Response> {
  if (response.ok) return response;
  const reply = fieldsOf(await response.json().catch(() => null));
  const reason = firstText(reply, 'detail', 'error');
  throw new Error(reason || `BCG request failed: ${response.status}`);
}

const isUnreachable = (error: unknown) =>
  error instanceof TypeError || /Network request failed/.test(String(error));

/** The ids that a path names go into it, once they look like ids; the other fields go beside it. */
export function addressOf(path: string, request: object) {
  const fields = new Map<string, unknown>(Object.entries(request));
  for (const [, name = ''] of path.matchAll(/:(\w+)/g)) checkCardId(String(fields.get(name)));
  return fillPath(path, request);
}

/** Asks a path of `contract/cards/paths.ts`. */
export async function askCards<Request extends object, Reply extends object>(
  { method, path }: ApiPath<Request, Reply>,
  request: Request,
): Promise<Reply> {
  const { address, rest } = addressOf(path, request);
  const hasBody = method !== 'GET' && method !== 'DELETE';
  const query = hasBody ? '' : `${new URLSearchParams(rest as Record<string, string>)}`;
  const sent = { method, ...(hasBody && { body: rest }) };
  const response = await send(query ? `${address}?${query}` : address, sent).catch((error) => {
    if (!isUnreachable(error)) throw error;
    throw new Error(
      'BCG cannot reach the development server. Check Wi-Fi or mobile data and retry.',
    );
  });
  return (await requireSuccess(response)).json();
}
