import { useEffect, useEffectEvent } from 'react';

import { onBackAction } from '@/platform/touch/backAction';
import { useIsSeen } from './IsShown';

/** Takes the way back, the phone's or the browser's, while this place is the one that shows. */
export function useBack(goBack: () => void): void {
  const isSeen = useIsSeen();
  const back = useEffectEvent(goBack);
  useEffect(() => (isSeen ? onBackAction(() => back()) : undefined), [isSeen]);
}
