import { useEffect, useEffectEvent } from 'react';

import { useIsSeen } from '@/ui/IsShown';
import { type Inbox, inbox } from './inbox';

/** Handles requests of this name, now and later, while the calling component is visible. */
export function useInbox<Name extends keyof Inbox>(
  name: Name,
  act: (left: Inbox[Name]) => void,
): void {
  const isSeen = useIsSeen();
  const take = useEffectEvent(() => {
    const left = inbox.take(name);
    if (left !== null) act(left);
  });
  useEffect(() => {
    if (!isSeen) return undefined;
    take();
    return inbox.onChange(() => take());
  }, [isSeen]);
}
