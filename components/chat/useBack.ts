import { useIsFocused } from 'expo-router';
import { useContext, useEffect, useEffectEvent } from 'react';

import { onBackAction } from '@/platform/touch/backAction';
import { IsShown } from '../people/IsShown';

/** Takes the way back, the phone's or the browser's, while the chat is the one that shows. */
export function useBack(goBack: () => void): void {
  const isFocused = useIsFocused();
  const isShown = useContext(IsShown) && isFocused;
  const back = useEffectEvent(goBack);
  useEffect(() => (isShown ? onBackAction(() => back()) : undefined), [isShown]);
}
