import { useIsFocused } from 'expo-router';
import { useContext, useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';

import { IsShown } from '../people/IsShown';

/** Takes the phone's back action while the chat is the one that shows. */
export function useBack(goBack: () => void): void {
  const isFocused = useIsFocused();
  const isShown = useContext(IsShown) && isFocused;
  const onBack = useEffectEvent(() => {
    goBack();
    return true;
  });
  useEffect(() => {
    if (!isShown) return undefined;
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => onBack());
    return () => subscription.remove();
  }, [isShown]);
}
