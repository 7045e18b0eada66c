import { useEffect, useState } from 'react';

import type { MessageInput } from '@/areas/messages/records';
import { useOnlineAccess } from '@/server/access';
import { mediaTypeOf } from '../media/attachment';
import { loadInTurn } from '../media/loadInTurn';
import { MediaGone, prepareMediaUri, resolveMediaUri } from '../media/mediaSource';

/** In bytes. Larger videos are fetched when somebody opens them. */
const largestUnasked = 8_388_608;

/** In milliseconds, before a broken download begins again by itself. Then the person has to ask for it. */
const pauses = [2000, 8000];

interface ShownMedia {
  /** Null until the file has been fetched and decrypted. */
  address: string | null;
  isLoading: boolean;
  /** The server has said that it has the file no more. */
  isGone: boolean;
  /** Loads it again, where that kept breaking off. */
  load?: () => void;
}

/** What shows a message's picture or video in the list. */
export function useMedia(message: MessageInput): ShownMedia {
  const { id, ts, mediaSize, fileKey } = message;
  const isOnline = useOnlineAccess();
  const [opened, setOpened] = useState<{ id?: string; address: string } | null>(null);
  const [failures, setFailures] = useState(0);
  const [isGone, setGone] = useState(false);
  const atHand = resolveMediaUri(message);
  const isWanted =
    Boolean(fileKey) && (mediaTypeOf(message) === 'image' || Number(mediaSize) <= largestUnasked);
  const hasGivenUp = isGone || failures > pauses.length;
  // Each new connection may be a better one.
  useEffect(() => () => setFailures(0), [isOnline]);
  useEffect(() => {
    if (atHand || !isWanted || !isOnline || hasGivenUp) return;
    let isCurrent = true;
    let leave = () => {};
    const begin = () => {
      leave = loadInTurn(Number(ts) || 0, async () => {
        try {
          const address = await prepareMediaUri(message);
          if (isCurrent) setOpened({ id, address });
        } catch (error) {
          // The viewer says what is wrong.
          if (!isCurrent) return;
          if (error instanceof MediaGone) setGone(true);
          else setFailures((now) => now + 1);
        }
      });
    };
    const timer = failures ? setTimeout(begin, pauses[failures - 1]) : undefined;
    if (!failures) begin();
    return () => {
      isCurrent = false;
      clearTimeout(timer);
      leave();
    };
  }, [message, id, ts, atHand, isWanted, isOnline, failures, hasGivenUp]);
  const address = atHand ?? (opened?.id === id ? (opened?.address ?? null) : null);
  const isMissing = address === null && isWanted;
  return {
    address,
    isLoading: isMissing && isOnline && !hasGivenUp,
    isGone: isMissing && isGone,
    load: isMissing && isOnline && hasGivenUp && !isGone ? () => setFailures(0) : undefined,
  };
}

export const useMediaAddress = (message: MessageInput): string | null => useMedia(message).address;
