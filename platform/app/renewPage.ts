/** Google Play brings new versions, each with all of its code. */
export const renewPage = async (): Promise<void> => {};
