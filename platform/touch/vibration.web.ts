// Here a pattern starts with a vibration. Not every browser can vibrate.
export const vibrate = ([, ...pattern]: number[]): void => void navigator.vibrate?.(pattern);
