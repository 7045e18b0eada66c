import { isDevice } from 'expo-device';

/**
 * Where `npm start` is reached: an emulator knows its computer as 10.0.2.2, and a phone finds it at its own
 * address after `adb reverse tcp:4700 tcp:4700`.
 */
export const localServerAddress = isDevice ? 'http://127.0.0.1:4700' : 'http://10.0.2.2:4700';
