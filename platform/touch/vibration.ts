import { Vibration } from 'react-native';

/** Durations in ms: a pause, a vibration, a pause, and so on. */
export const vibrate = (pattern: number[]): void => Vibration.vibrate(pattern);
