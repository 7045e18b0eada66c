import { useEffect, useState } from 'react';

import { imageTypes } from '@/contract/cards/records';
import { toBase64 } from '../../service/images';

/** 2 MiB. */
const maxBytes = 2_097_152;

/** The picture as an address that holds it, or "" if it can't stand in a drawing. */
async function fetchPhotograph(address: string): Promise<string> {
  const response = await fetch(address);
  const type = response.headers.get('content-type')?.split(';')[0]?.trim() ?? '';
  if (!response.ok || !imageTypes.some((name) => name === type)) return '';
  const bytes = new Uint8Array(await response.arrayBuffer());
  return bytes.length > maxBytes ? '' : `data:${type};base64,${toBase64(bytes)}`;
}

/** Null until it is clear whether there is one. */
export function usePhotograph(avatar: string): string | null {
  const address = /^https:/i.test(avatar) ? avatar : '';
  const [found, setFound] = useState({ address: '', uri: '' });
  useEffect(() => {
    if (!address) return;
    let isCurrent = true;
    // Without a photograph, the artwork has the initials.
    fetchPhotograph(address)
      .catch(() => '')
      .then((uri) => isCurrent && setFound({ address, uri }));
    return () => {
      isCurrent = false;
    };
  }, [address]);
  return found.address === address ? found.uri : address && null;
}
