/** The ways on which the app reaches the tailoring records, as the setting of its build. */
const roads = { 'the tables': 'off', 'the API service': 'on' };

/**
 * Runs the tests once on each road. `mark` tells the ids of one run from those of the other. Phones have to be
 * created inside.
 */
export function onBothRoads(tests: (mark: string, asksService: boolean) => void): void {
  describe.each(Object.entries(roads))('through %s', (_, road) => {
    const before = process.env.EXPO_PUBLIC_TAILORING_API;
    let fetches: jest.SpyInstance<unknown, Parameters<typeof fetch>>;
    beforeAll(() => {
      process.env.EXPO_PUBLIC_TAILORING_API = road;
      fetches = jest.spyOn(globalThis, 'fetch');
    });
    afterAll(() => {
      const hasAsked = fetches.mock.calls.some(([url]) => String(url).includes('/api/v1/bm/'));
      fetches.mockRestore();
      process.env.EXPO_PUBLIC_TAILORING_API = before;
      expect(hasAsked).toBe(road === 'on');
    });
    tests(road.toUpperCase(), road === 'on');
  });
}
