import { useEffect, useState } from 'react';

import type { MessageInput } from '@/areas/messages/records';
import { useOnlineAccess } from '@/server/access';
import { mediaTypeOf } from '../media/attachment';
import { prepareMediaUri, resolveMediaUri } from '../media/mediaSource';

/** In bytes. Larger videos are fetched when somebody opens them. */
const largestUnasked = 8_388_608;

/** What shows a message's picture or video in the list, once it has been fetched and decrypted. */
export function useMediaAddress(message: MessageInput): string | null {
  const { id, mediaSize, fileKey } = message;
  const isOnline = useOnlineAccess();
  const [opened, setOpened] = useState<{ id?: string; address: string } | null>(null);
  const atHand = resolveMediaUri(message);
  const isWanted =
    Boolean(fileKey) && (mediaTypeOf(message) === 'image' || Number(mediaSize) <= largestUnasked);
  useEffect(() => {
    if (atHand || !isWanted || !isOnline) return;
    let isCurrent = true;
    prepareMediaUri(message).then(
      (address) => isCurrent && setOpened({ id, address }),
      // The viewer says what is wrong, and tries again.
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [message, id, atHand, isWanted, isOnline]);
  return atHand ?? (opened?.id === id ? (opened?.address ?? null) : null);
}
