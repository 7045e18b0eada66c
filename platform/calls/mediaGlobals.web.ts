/** Browsers have these functions already. */
export const registerMediaGlobals = (): void => {};
