import { useState } from 'react';

import type { ChatMessage } from '@/areas/messages/records';

interface Size {
  width: number;
  height: number;
}

/** Rows of the list come and go. They take their place at once when they come back. */
const known = new Map<string, Size>();

/** The size of a message's picture or video, once it has loaded. */
export function usePictureSize({ id }: ChatMessage): [Size | undefined, (size: Size) => void] {
  const [size, setSize] = useState(known.get(id));
  return [
    size,
    (found) => {
      known.set(id, found);
      setSize(found);
    },
  ];
}
