/** A browser's history, which goes back with a delay. */
const history = {
  state: { id: 'page' } as object,
  pushState: (state: object) => {
    history.state = state;
  },
  back: jest.fn(),
};

test('closing several things at once leaves the page where it is', () => {
  jest.useFakeTimers();
  Object.assign(globalThis, { window: { history, addEventListener: () => {} } });
  const { onBackAction } = require('./backAction.web') as typeof import('./backAction');
  const ends = [onBackAction(() => {}), onBackAction(() => {})];
  jest.runAllTimers();
  for (const end of ends) end();
  jest.runAllTimers();
  expect(history.back).toHaveBeenCalledTimes(1);
});
