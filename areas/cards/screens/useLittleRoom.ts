import { useWindowDimensions } from 'react-native';

import { useKeyboardShown } from '@/ui/useKeyboardShown';

/** Whether a keyboard leaves hardly more than the card and the field that is typed in. */
export function useLittleRoom(): boolean {
  const { height } = useWindowDimensions();
  // A phone tells of its keyboard; in a browser the window gets lower instead.
  return useKeyboardShown() || height < 520;
}
