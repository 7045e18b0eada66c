/*
 * Keeps entries in a Map that its users share for as long as the module lives.
 */
import type { ListableStore } from './keyValue.types';

const entries = new Map<string, string>();

/** Stands in for the device's store in unit tests. */
export const keyValue: ListableStore = {
  get: async (key) => entries.get(key) ?? null,
  set: async (key, value) => {
    entries.set(key, value);
  },
  remove: async (key) => {
    entries.delete(key);
  },
  move: async (from, to) => {
    const value = entries.get(from);
    // Without an entry at `from`, what is at `to` stays.
    if (value !== undefined) entries.set(to, value);
    entries.delete(from);
  },
  keys: async (prefix) => [...entries.keys()].filter((key) => key.startsWith(prefix)),
};
