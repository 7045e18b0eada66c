/** An emulator reaches its computer, and so `npm start`, as 10.0.2.2. */
export const localServerAddress = 'http://10.0.2.2:4700';
