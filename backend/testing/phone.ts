/*
 * Lets several phones live in one test process: each call loads fresh modules, waits for their
 * store, and signs the person in before handing them out.
 */
import type { SessionUser } from '@/store/appStore';
import type { Person } from './server';

/** Loads the app's modules for one phone, with its own store, memory and secrets: */
export async function createPhone<Modules>(person: Person, load: () => Modules): Promise<Modules> {
  let store!: typeof import('@/store/appStore');
  let modules!: Modules;
  // The store and the modules have to come from the same isolated registry. Loaded apart, the
  // modules would look at another store, where nobody is signed in.
  jest.isolateModules(() => {
    store = require('@/store/appStore');
    modules = load();
  });
  await store.reloadAppStore();
  const user: SessionUser = {
    uid: person.id,
    ovUserId: person.id,
    apiSessionToken: person.token,
    phone: person.phone,
  };
  store.useAppStore.getState().setUser(user);
  store.useAppStore.getState().setOnlineSessionState(person.id, person.token, false, true);
  return modules;
}
