import { useWindowDimensions } from 'react-native';

/** Whether there is too little room for a full header. A large font counts like a narrow phone. */
export function useIsNarrow(below = 400): boolean {
  const { width, fontScale } = useWindowDimensions();
  return width / fontScale < below;
}
