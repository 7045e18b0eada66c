import { completed, openStore } from '../storage/keyValue.web';
import type { IamKey } from './iamKey.types';
import { createIamKey } from './iamKeyPairs';

const nameOf = (name: string) => `iamKey.${name}`;

/** Null where the page doesn't come over a secure address: browsers sign nothing there. */
export const OrvantaIamKey: IamKey | null = globalThis.crypto?.subtle
  ? createIamKey({
      get: async (name) => completed((await openStore('readonly')).get(nameOf(name))),
      set: async (name, pair) => {
        await completed((await openStore('readwrite')).put(pair, nameOf(name)));
      },
    })
  : null;
