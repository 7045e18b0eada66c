/** Tests draw in the usual font. */
export const loadFont = async (_name: string, _file: string): Promise<void> => {};
