import { Vibration } from 'react-native';

/**
 * In ms: first a pause, then vibrations and pauses in turn. Does nothing in browsers that can't.
 */
export const vibrate = (pattern: number[]): void => Vibration.vibrate(pattern);
