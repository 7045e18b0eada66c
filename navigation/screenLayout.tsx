import { useIsFocused } from 'expo-router';
import { type ReactElement, type ReactNode, useContext } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';

import { IsShown } from './IsShown';

function RouteScreen({ children }: { children: ReactNode }) {
  const isFocused = useIsFocused();
  return (
    <IsShown value={useContext(IsShown) && isFocused}>
      <View style={[styles.screen, !isFocused && styles.covered]}>{children}</View>
    </IsShown>
  );
}

/** For the router's stacks and tabs: `useIsSeen` then knows which screen is open. */
export const screenLayout = ({ children }: { children: ReactElement }) => (
  <RouteScreen>{children}</RouteScreen>
);

const styles = StyleSheet.create({
  screen: { flex: 1 },
  // Browsers would lead the keyboard into covered screens. Phones ignore it.
  covered: { visibility: 'hidden' } as ViewStyle,
});
