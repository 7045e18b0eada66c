/** The server that runs for as long as the tests do. */
export const localServerAddress = process.env.TEST_SERVER_ADDRESS ?? 'http://127.0.0.1:1';
