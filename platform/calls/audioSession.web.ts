/** A browser plays calls as it plays everything. */
export const audioSession = {
  hasRoutes: false,
  start: async (): Promise<void> => {},
  select: async (_route: string): Promise<void> => {},
  stop: async (): Promise<void> => {},
};
