import { AppRegistry } from 'react-native';

/** Lets Android run the task without opening the app, and keeps timers running until it ends. */
export const registerBackgroundTask = (name: string, task: () => Promise<void>): void =>
  AppRegistry.registerHeadlessTask(name, () => task);
