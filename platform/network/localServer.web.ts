/** The server also serves the built page. With Expo's dev server, it has another address. */
export const localServerAddress = __DEV__ ? 'http://127.0.0.1:4700' : location.origin;
