import { createIamKey } from './iamKeyPairs';

const pairs = new Map<string, CryptoKeyPair>();

/** Stands in for the device's keys in unit tests. */
export const OrvantaIamKey = createIamKey({
  get: async (name) => pairs.get(name),
  set: async (name, pair) => {
    pairs.set(name, pair);
  },
});
