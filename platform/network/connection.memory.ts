/** Stands in for the device's connection in unit tests, which may change it. */
export const connection = {
  readType: async (): Promise<string | undefined> => 'wifi',
  readCarrier: async (): Promise<string | null> => null,
  readGeneration: async (): Promise<string | undefined> => undefined,
};
