/** A browser shows no picture before the page. */
export const launchScreen = {
  keep: () => {},
  dismiss: () => {},
};
