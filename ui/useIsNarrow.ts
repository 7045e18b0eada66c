import { useWindowDimensions } from 'react-native';

/**
 * Whether the phone is too narrow for everything that a header could hold. A large font leaves as
 * little room as a small phone.
 */
export function useIsNarrow(below = 400): boolean {
  const { width, fontScale } = useWindowDimensions();
  return width / fontScale < below;
}
