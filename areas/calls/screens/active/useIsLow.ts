import { useWindowDimensions } from 'react-native';

const minHeight = 560;

/** Whether the window leaves little height, as on a phone on its side. */
export const useIsLow = (): boolean => useWindowDimensions().height < minHeight;
