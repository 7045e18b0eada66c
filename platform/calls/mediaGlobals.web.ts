/** A browser has everything that the media client expects. */
export const registerMediaGlobals = (): void => {};
