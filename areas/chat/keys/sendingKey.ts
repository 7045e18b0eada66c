import type { ChatRef } from '../chat.types';
import { findKeys, openKeyRing } from './keyRing';
import { resolveKey } from './resolveKey';

/** A key of a conversation, with which one message is encrypted. */
export interface MessageKey {
  version: number;
  key: string;
}

interface Wanted {
  /** An earlier version, for words that belong to something that is encrypted with it. */
  version?: number;
  /** Asks the server first, as members may have come or gone. */
  isNewest?: boolean;
}

const notReady = 'Secure chat is still preparing. Please try again in a moment.';

/** The key for a message, looked up once for all that is encrypted of it. Rejects while there is none. */
export async function keyForSending(
  chat: ChatRef,
  { version, isNewest = false }: Wanted = {},
): Promise<MessageKey> {
  const ring = await openKeyRing(chat);
  if (isNewest || !ring.current) {
    await resolveKey(chat, ring).catch((error) =>
      console.warn('[ChatView] the newest key could not be found', error),
    );
  }
  const wanted = version || ring.current;
  await findKeys(chat, ring, [wanted]);
  const key = ring.keys.get(wanted);
  if (!key) throw new Error(notReady);
  return { version: wanted, key };
}
