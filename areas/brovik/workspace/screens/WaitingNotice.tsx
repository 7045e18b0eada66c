import { useEffect, useState } from 'react';

import { Banner } from '@/ui/Banner';
import { isWaiting, unsent } from '../unsent';
import type { UnsentKind } from '../workspace.types';
import { useSlice } from './useWorkspace';

/** In milliseconds. Most changes arrive before, and the page would only jump. */
const usualTime = 1500;

/** Says that the server hasn't got a record as it is here. */
export function WaitingNotice({ kind, id }: { kind: UnsentKind; id: string }) {
  const isUnsent = useSlice(unsent, isWaiting(kind, id));
  const [isShown, setShown] = useState(isUnsent);
  useEffect(() => {
    const timer = setTimeout(() => setShown(isUnsent), isUnsent ? usualTime : 0);
    return () => clearTimeout(timer);
  }, [isUnsent]);
  if (!isShown || !isUnsent) return null;
  return (
    <Banner
      kind="info"
      message="Saved on this phone. It is sent while Brovik Manager is open and the network allows."
    />
  );
}
