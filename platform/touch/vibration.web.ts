// Here a pattern starts with a vibration. Not every browser can vibrate.
export const vibrate = ([, ...pattern]: number[]): void => void navigator.vibrate?.(pattern);

export function keepVibrating(pattern: number[]): () => void {
  const length = pattern.reduce((sum, duration) => sum + duration, 0);
  const timer = setInterval(() => vibrate(pattern), length);
  vibrate(pattern);
  return () => {
    clearInterval(timer);
    navigator.vibrate?.(0);
  };
}
