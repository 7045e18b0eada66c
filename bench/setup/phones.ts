/*
 * Gives two people in one process a separate copy of the app each, signed in and registered
 * against the same server. This rests on clearing the module cache before each load, so phones are
 * loaded one after the other.
 */
import { join } from 'node:path';

import { startOwnServer } from '@/backend/testing/ownServer';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';

const appFolders = ['areas', 'base', 'config', 'navigation', 'platform', 'server', 'store'].map(
  (name) => join(__dirname, '../..', name),
);

/** Loads the app's modules again: each phone has its own store, memory and connections. */
export async function loadApp(person: Person) {
  // Only the app's own folders are forgotten; packages stay shared. A phone loaded earlier keeps
  // working, as its functions still hold their old modules.
  for (const file of Object.keys(require.cache)) {
    if (appFolders.some((folder) => file.startsWith(folder))) delete require.cache[file];
  }
  const chats = require('@/areas/chat') as typeof import('@/areas/chat');
  const { registerThisPhone } =
    require('@/areas/chat/keys/envelopes') as typeof import('@/areas/chat/keys/envelopes');
  const { reloadAppStore, useAppStore } =
    require('@/store/appStore') as typeof import('@/store/appStore');
  await reloadAppStore();
  const { setUser, setOnlineSessionState } = useAppStore.getState();
  setUser({ uid: person.id, ovUserId: person.id, apiSessionToken: person.token });
  setOnlineSessionState(person.id, person.token, false, true);
  await registerThisPhone();
  return { ...person, ...chats };
}

/** Two connected people with a phone each, and a server of their own. */
export async function openTwoPhones() {
  const { address, stop } = await startOwnServer();
  // Set before anybody signs up, so that the helpers can find this server.
  process.env.TEST_SERVER_ADDRESS = address;
  const [ann, bob] = [await signUpPerson('Ann'), await signUpPerson('Bob')];
  await runDevAction('people/connect', ann.id, bob.id);
  return { ann: await loadApp(ann), bob: await loadApp(bob), close: stop };
}

export type Phone = Awaited<ReturnType<typeof loadApp>>;
