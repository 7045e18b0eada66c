import { useEffect, useEffectEvent } from 'react';

import { onBackAction } from '@/platform/touch/backAction';
import { useIsSeen } from './IsShown';

/** Handles the phone's or browser's back button while the calling component is visible. */
export function useBack(goBack: () => void): void {
  const isSeen = useIsSeen();
  const back = useEffectEvent(goBack);
  useEffect(() => (isSeen ? onBackAction(() => back()) : undefined), [isSeen]);
}
