/** Only browsers have an address to write. */
export const writeHomeAddress = (): void => {};
