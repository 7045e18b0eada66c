/*
 * Loads one side of a card as a data address and keeps it together with the name it was loaded
 * for. A result that arrives after the name has changed is dropped.
 */
import { useEffect, useEffectEvent, useState } from 'react';

import type { CardSide } from '@/contract/cards/document';
import type { BcgContactCard } from '@/contract/cards/records';
import { toBase64 } from '../../service/images';
import { errorText } from '../../studio/studio';

export interface Face {
  /** What shows the picture, or "" without one. */
  uri: string;
  error: string;
}

/** A side of a card as the server draws it, once for each version. */
export function useFace(
  { id, version }: BcgContactCard,
  side: CardSide,
  download: () => Promise<Uint8Array>,
): Face {
  const name = [id, version, side].join();
  const [face, setFace] = useState({ name: '', uri: '', error: '' });
  // Callers pass a new function on each render. As a dependency it would start a download every
  // time; as an effect event it stays current without that.
  const begin = useEffectEvent(download);
  useEffect(() => {
    let isCurrent = true;
    begin().then(
      (bytes) => {
        const uri = `data:image/png;base64,${toBase64(bytes)}`;
        if (isCurrent) setFace({ name, uri, error: '' });
      },
      (error) => {
        if (isCurrent) setFace({ name, uri: '', error: errorText(error) });
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [name]);
  // Right after a change the state still holds the previous side, so a blank face is returned
  // instead of the wrong one.
  return face.name === name ? face : { uri: '', error: '' };
}
