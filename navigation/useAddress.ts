import { useIsFocused, useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

/**
 * Handles parameters of the address that ask for something once, as "/messages?contactUid=…" does,
 * and then removes them, so that going back doesn't ask again.
 */
export function useAddress<Name extends string>(
  names: readonly Name[],
  act: (asked: Partial<Record<Name, string>>) => void,
): void {
  // The router isn't ready yet when the app opens at such an address; the screen itself is.
  const navigation = useNavigation<{ setParams: (params: object) => void }>();
  const isFocused = useIsFocused();
  const params = useLocalSearchParams() as Partial<Record<Name, string>>;
  const asked = names.filter((name) => params[name]);
  const follow = useEffectEvent(() => {
    act(params);
    navigation.setParams(Object.fromEntries(asked.map((name) => [name, undefined])));
  });
  const request = asked.map((name) => params[name]).join('\n');
  useEffect(() => {
    if (isFocused && request) follow();
  }, [isFocused, request]);
}
