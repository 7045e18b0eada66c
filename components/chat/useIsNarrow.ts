import { useWindowDimensions } from 'react-native';

/** Whether the header is too short for a name beside all that belongs there. */
export const useIsNarrow = (): boolean => useWindowDimensions().width < 400;
