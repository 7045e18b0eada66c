/** The tests' server. */
export const localServerAddress = process.env.TEST_SERVER_ADDRESS ?? 'http://127.0.0.1:1';
