/** The server also serves the built page. Expo's dev server has an address of its own. */
export const localServerAddress = __DEV__ ? 'http://127.0.0.1:4700' : location.origin;
