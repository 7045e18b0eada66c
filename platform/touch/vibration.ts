import { Vibration } from 'react-native';

/** Durations in ms: a pause, a vibration, a pause, and so on. */
export const vibrate = (pattern: number[]): void => Vibration.vibrate(pattern);

/** The same pattern again and again. Returns the function that ends it. */
export function keepVibrating(pattern: number[]): () => void {
  Vibration.vibrate(pattern, true);
  return () => Vibration.cancel();
}
