import Storage from 'expo-sqlite/kv-store';

import type { ListableStore } from './keyValue.types';

export const keyValue: ListableStore = {
  get: (key) => Storage.getItemAsync(key),
  set: (key, value) => Storage.setItemAsync(key, value),
  remove: async (key) => {
    await Storage.removeItemAsync(key);
  },
  keys: async (prefix) => (await Storage.getAllKeysAsync()).filter((key) => key.startsWith(prefix)),
};
