import { withSignal } from '@/base/async';
import { fieldsOf } from '@/base/fields';
import { ORVANTA_SUPABASE_URL } from './client';

/** In milliseconds: enough for the largest pictures on a slow network. */
const downloadTimeout = 120_000;
const lookTimeout = 10_000;
const publicFolder = '/storage/v1/object/public/';

declare const kind: unique symbol;

/**
 * Where a file is on our server. What others write into their records could name anything, also a file of this
 * phone: `sharedFileAddress` is the only way from there to here.
 */
export type SharedAddress = string & { readonly [kind]: 'shared' };
/** Of a picture that everybody picks from, and that may be on another server. */
type LibraryAddress = string & { readonly [kind]: 'shared' | 'library' };

/**
 * The address of a shared file, or null for any other. Other servers would learn who reads a
 * message, and when.
 */
export function sharedFileAddress(address: string): SharedAddress | null {
  try {
    // Addresses from the server itself may begin with the path.
    const { pathname } = new URL(address, ORVANTA_SUPABASE_URL);
    if (!pathname.startsWith(publicFolder)) return null;
    // The sender's phone may use another name for the same server.
    return `${ORVANTA_SUPABASE_URL}${pathname}` as SharedAddress;
  } catch {
    return null;
  }
}

/** What shows a logo or a portrait in somebody else's record; "" for what isn't on our server. */
export const sharedPicture = (address: unknown): string =>
  sharedFileAddress(String(address ?? '')) ?? '';

export const libraryAddress = (address: string): LibraryAddress | null =>
  sharedFileAddress(address) ??
  (address.startsWith('https://') ? (address as LibraryAddress) : null);

/**
 * Whether the server has said that it has no such file. Without an answer, or with another network's page in its
 * place, the file may still be there.
 */
export async function isGoneFromServer(address: SharedAddress): Promise<boolean> {
  try {
    return await withSignal(
      async (signal) => {
        const response = await fetch(address, { signal, headers: { Range: 'bytes=0-0' } });
        // The status of a missing file is 400.
        return !response.ok && fieldsOf(await response.json()).statusCode === '404';
      },
      lookTimeout,
      'The server takes too long',
    );
  } catch {
    return false;
  }
}

/** Stops at the allowed size, whatever size the sender claims. */
export async function downloadSharedFile(address: string, maxBytes: number): Promise<Uint8Array> {
  const source = sharedFileAddress(address);
  if (!source) throw new Error('The file is not on the server');
  return withSignal(
    async (signal) => {
      const response = await fetch(source, { signal });
      if (!response.ok) throw new Error(`Download failed (${response.status})`);
      return response.body ? readAll(response.body, maxBytes) : new Uint8Array();
    },
    downloadTimeout,
    'The download takes too long',
  );
}

async function readAll(body: ReadableStream<Uint8Array>, maxBytes: number): Promise<Uint8Array> {
  const reader = body.getReader();
  const parts: Uint8Array[] = [];
  let length = 0;
  for (let part = await reader.read(); !part.done; part = await reader.read()) {
    length += part.value.length;
    if (length > maxBytes) throw new Error('The file is too large');
    parts.push(part.value);
  }
  const content = new Uint8Array(length);
  let end = 0;
  for (const part of parts) {
    content.set(part, end);
    end += part.length;
  }
  return content;
}
