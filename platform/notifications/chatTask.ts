/*
 * Connects chat tasks to Android through React Native's registries.
 */
import { AppRegistry, type TurboModule, TurboModuleRegistry } from 'react-native';

import type { ChatNotificationModule, ChatTaskHost } from './chatTask.types';

export const chatTaskHost: ChatTaskHost = {
  module: TurboModuleRegistry.get<ChatNotificationModule & TurboModule>('OrvantaChatNotifications'),
  // React Native takes a function that returns the task, hence the extra arrow.
  register: (name, task) => AppRegistry.registerHeadlessTask(name, () => task),
};
