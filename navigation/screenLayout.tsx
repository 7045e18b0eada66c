import { useIsFocused } from 'expo-router';
import { type ReactElement, type ReactNode, useContext } from 'react';

import { IsShown } from './IsShown';

function RouteScreen({ children }: { children: ReactNode }) {
  const isFocused = useIsFocused();
  return <IsShown value={useContext(IsShown) && isFocused}>{children}</IsShown>;
}

/** For the router's stacks and tabs: `useIsSeen` then knows which screen is open. */
export const screenLayout = ({ children }: { children: ReactElement }) => (
  <RouteScreen>{children}</RouteScreen>
);
