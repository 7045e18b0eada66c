/** Only needed in browsers. */
export const ignoreLiftedFinger = (): void => {};
