/** Where `npm start` is reached from an emulator, which knows its computer as 10.0.2.2. */
export const localServerAddress = 'http://10.0.2.2:4700';
