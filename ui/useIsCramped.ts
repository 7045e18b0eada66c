import { useWindowDimensions } from 'react-native';

import { useKeyboardShown } from './useKeyboardShown';

/** Whether the keyboard of a small phone leaves room for little more than a field and what it finds. */
export function useIsCramped(): boolean {
  const { height } = useWindowDimensions();
  // A phone tells of its keyboard; in a browser the window gets lower instead.
  return (useKeyboardShown() && height < 700) || height < 420;
}
