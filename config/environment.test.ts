/**
 * Checks how the environment is chosen from the installed application and the build's name, and
 * how addresses follow from it. Each case sets both inputs, loads the module in isolation and
 * looks at its exports. The expected ids rest on the fallback "app.orvanta", so
 * EXPO_PUBLIC_APPLICATION_ID must not name another one during the tests.
 */
interface Installed {
  applicationId?: string;
  buildName?: string;
}

/** The module decides while loading, so each case loads it again. */
function environmentOf({ applicationId, buildName = 'development' }: Installed) {
  process.env.EXPO_PUBLIC_ENVIRONMENT = buildName;
  // Assigned inside the callback, which runs before isolateModules returns; the exclamation mark
  // tells the compiler so.
  let environment!: typeof import('./environment');
  jest.isolateModules(() => {
    // Must be required in here and changed before the environment is: both then share one fresh
    // registry, and the environment reads the id as soon as it loads.
    const { application } = require('@/platform/app/application');
    application.applicationId = applicationId ?? null;
    environment = require('./environment');
  });
  return environment;
}

afterEach(() => {
  delete process.env.EXPO_PUBLIC_ENVIRONMENT;
});

// In the first two cases the build's name contradicts the application id, and the id wins. The
// third shows that spaces and capitals in the name don't matter.
test.each<[Installed, string]>([
  [{ applicationId: 'app.orvanta', buildName: 'development' }, 'production'],
  [{ applicationId: 'app.orvanta.staging', buildName: 'production' }, 'development'],
  [{ buildName: ' Production ' }, 'production'],
  [{}, 'development'],
])('%j runs in %s', (installed, expected) => {
  expect(environmentOf(installed).ORVANTA_ENV).toBe(expected);
});

test('an unknown application or build does not start', () => {
  expect(() => environmentOf({ applicationId: 'app.other' })).toThrow(
    'Unrecognized Orvanta application identity',
  );
  expect(() => environmentOf({ buildName: 'staging' })).toThrow('Invalid Orvanta environment');
});

// A missing slash is added and a present one is not doubled. Without a path the address ends in a
// slash.
test('addresses are joined as they stand', () => {
  const development = environmentOf({});
  const { ORVANTA_API_URL: api, pushApiUrl, mediaApiUrl } = development;
  expect(pushApiUrl('usage/open')).toBe(`${api}/usage/open`);
  expect(pushApiUrl('/usage/open')).toBe(`${api}/usage/open`);
  expect([pushApiUrl(), mediaApiUrl('')]).toEqual([`${api}/`, `${api}/media/`]);
  expect(development.ORVANTA_BCG_URL).toBe(`${api}/media/bcg`);

  const production = environmentOf({ buildName: 'production' });
  expect(production.ORVANTA_BCG_URL).toBeNull();
  expect(production.ORVANTA_MEDIA_URL).toBe(production.ORVANTA_API_URL);
});
