import { type Fields, fieldsOf, firstText } from '@/base/fields';
import { IS_ORVANTA_PRODUCTION, ORVANTA_BCG_URL } from '@/config/environment';
import { BCG_ID_PATTERN } from '@/contract/cards/document';
import { requireOrvantaSessionToken } from '@/server/headers';

const baseUrl = ORVANTA_BCG_URL ?? '';

/** This device itself, and the computer that an emulator runs on. */
const ownAddress = /^http:\/\/(localhost|127(\.\d{1,3}){3}|\[::1\]|10\.0\.2\.2)(:\d+)?(\/|$)/;

/** Whether this build may speak with a card service: cards go over the air encrypted, or not at all. */
export const BCG_AVAILABLE: boolean =
  baseUrl.startsWith('https://') || (!IS_ORVANTA_PRODUCTION && ownAddress.test(baseUrl));

export interface Request {
  method?: string;
  body?: object;
  headers?: Record<string, string>;
}

export function checkCardId(id: string): string {
  if (!BCG_ID_PATTERN.test(id)) throw new Error('Invalid card identifier');
  return id;
}

function authorization(): { Authorization: string } {
  if (!BCG_AVAILABLE) throw new Error('BCG secure development API has not been configured.');
  return { Authorization: `Bearer ${requireOrvantaSessionToken()}` };
}

/** Asks the card service as the signed-in person, and hands back whatever it answers. */
export async function ask(
  path: string,
  { method = 'GET', body, headers }: Request = {},
): Promise<Response> {
  const isRaw = body instanceof Uint8Array;
  return fetch(baseUrl + path, {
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

/** The JSON that the card service answers with. Its type is the caller's word. */
export async function request<Reply = Fields>(
  path: string,
  method = 'GET',
  body?: object,
): Promise<Reply> {
  const response = await ask(path, { method, body }).catch((error) => {
    if (!isUnreachable(error)) throw error;
    throw new Error(
      'BCG cannot reach the development server. Check Wi-Fi or mobile data and retry.',
    );
  });
  return (await requireSuccess(response)).json();
}
