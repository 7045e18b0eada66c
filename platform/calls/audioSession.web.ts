/** Browsers need no special mode for calls. */
export const audioSession = {
  hasRoutes: false,
  start: async (): Promise<void> => {},
  outputs: async (): Promise<string[]> => [],
  select: async (_route: string): Promise<void> => {},
  stop: async (): Promise<void> => {},
};
