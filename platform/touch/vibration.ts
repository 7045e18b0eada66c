import { Vibration } from 'react-native';

/** Durations in ms, a pause first, then in turns. A browser that can't does nothing. */
export const vibrate = (pattern: number[]): void => Vibration.vibrate(pattern);
