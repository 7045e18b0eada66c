import type { SupabaseClient } from '@supabase/supabase-js';
import type { StoreApi } from 'zustand';

/** In milliseconds. */
const patience = 20_000;

/** Asks again and again until it is so. For what no store says: see `until`. */
export async function untilSo(isSo: () => boolean | Promise<boolean>): Promise<void> {
  const start = Date.now();
  while (!(await isSo())) {
    if (Date.now() - start > patience) throw new Error(`Never so: ${isSo}`);
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
}

/** Waits until a store's state passes the test. */
export function until<State>(
  { store }: { store: StoreApi<State> },
  isSo: (state: State) => boolean,
): Promise<State> {
  return new Promise((resolve, reject) => {
    const stop = store.subscribe(check);
    const timer = setTimeout(() => {
      stop();
      reject(new Error(`Never so: ${isSo}. There is: ${JSON.stringify(store.getState())}`));
    }, patience);
    function check() {
      const state = store.getState();
      if (!isSo(state)) return;
      clearTimeout(timer);
      stop();
      resolve(state);
    }
    check();
  });
}

/**
 * Waits until all of a phone's channels are joined, with one of the given name: a chat that has just opened creates
 * its own a moment later. Earlier changes don't reach the phone.
 */
export async function untilListening(
  { supabase }: { supabase: SupabaseClient },
  name = '',
): Promise<void> {
  await untilSo(() => {
    const channels = supabase.getChannels();
    const isThere = !name || channels.some(({ topic }) => topic.includes(name));
    return isThere && channels.every(({ state }) => state === 'joined');
  });
}
