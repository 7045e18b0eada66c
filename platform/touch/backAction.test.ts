/** A browser's history, which goes back with a delay. */
const history = {
  state: { id: 'page' } as object,
  pushState: jest.fn((state: object) => {
    history.state = state;
  }),
  replaceState: (state: object, _unused: string, _url: string) => {
    history.state = state;
  },
  back: jest.fn(),
  go: jest.fn(),
};
const { go } = history;

test('one spare entry is enough, and closing several things at once leaves the page where it is', () => {
  jest.useFakeTimers();
  const location = { href: 'https://app.example/page' };
  Object.assign(globalThis, { window: { history, location, addEventListener: () => {} } });
  const { onBackAction } = require('./backAction.web') as typeof import('./backAction');
  const ends = [onBackAction(() => {}), onBackAction(() => {})];
  jest.runAllTimers();
  // The router goes back from its own entry, below the spare one.
  history.go(-1);
  expect(go).toHaveBeenCalledWith(-2);
  // A slow phone's router writes its entry only now.
  history.replaceState({ id: 'page' }, '', '/page');
  ends.push(onBackAction(() => {}));
  jest.runAllTimers();
  expect(history.pushState).toHaveBeenCalledTimes(1);
  for (const end of ends) end();
  jest.runAllTimers();
  expect(history.back).toHaveBeenCalledTimes(1);
});
