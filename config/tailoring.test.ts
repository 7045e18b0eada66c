// Checks that at least one switch is on in development unless the setting says "off", and none in
// production. The module reads its settings while loading, so each case loads it anew.
test.each([
  ['production', 'on', false],
  ['development', 'on', true],
  ['development', 'off', false],
])('a %s build with the API service %s asks it: %s', (buildName, setting, expected) => {
  process.env.EXPO_PUBLIC_ENVIRONMENT = buildName;
  process.env.EXPO_PUBLIC_TAILORING_API = setting;
  jest.isolateModules(() => {
    const { TAILORING_API } = require('./tailoring') as typeof import('./tailoring');
    expect(Object.values(TAILORING_API).includes(true)).toBe(expected);
  });
  delete process.env.EXPO_PUBLIC_ENVIRONMENT;
});
