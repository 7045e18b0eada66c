/** Unit tests don't vibrate. */
export const vibrate = (_pattern: number[]): void => {};
