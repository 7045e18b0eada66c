/** A browser's history, which goes back with a delay. */
const history = {
  state: { id: 'page' } as object,
  pushState: (state: object) => {
    history.state = state;
  },
  back: jest.fn(),
  go: jest.fn(),
};
const { go } = history;

test('closing several things at once leaves the page where it is', () => {
  jest.useFakeTimers();
  Object.assign(globalThis, { window: { history, addEventListener: () => {} } });
  const { onBackAction } = require('./backAction.web') as typeof import('./backAction');
  const ends = [onBackAction(() => {}), onBackAction(() => {})];
  jest.runAllTimers();
  // The router goes back from its own entry, below the spare one.
  history.go(-1);
  expect(go).toHaveBeenCalledWith(-2);
  for (const end of ends) end();
  jest.runAllTimers();
  expect(history.back).toHaveBeenCalledTimes(1);
});
