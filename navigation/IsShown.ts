import { useIsFocused } from 'expo-router';
import { createContext, useContext } from 'react';

/** False inside hidden sections, which stay mounted but needn't follow anything. */
export const IsShown = createContext(true);

/** Whether the calling component is visible: its screen is open, and its section isn't hidden. */
export function useIsSeen(): boolean {
  const isFocused = useIsFocused();
  return useContext(IsShown) && isFocused;
}
