import { createStore } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import { lastServiceKey } from './storedKeys';

/** What lies over the Services screen: the wallet, or nothing. */
type ServiceSelection = 'cofra' | null;

/** Lets a restart come back to the wallet. Without it, the wallet is one tap away. */
export async function rememberServiceSelection(selection: ServiceSelection): Promise<void> {
  const stored = selection ? lastServiceKey.set(selection) : lastServiceKey.remove();
  await stored.catch(() => {});
}

export function createServiceSelection() {
  const store = createStore<{ selection: ServiceSelection }>(() => ({ selection: null }));
  const begin = latestOnly();

  function select(selection: ServiceSelection): void {
    begin();
    store.setState({ selection });
    void rememberServiceSelection(selection);
  }

  /** For the screen in front only: it opens what was open before. */
  async function resume(): Promise<void> {
    const isCurrent = begin();
    const stored = await lastServiceKey.get().catch(() => null);
    if (!stored || !isCurrent()) return;
    if (stored === 'cofra') store.setState({ selection: stored });
    else await rememberServiceSelection(null);
  }

  /** The screen left: an answer that is still to come doesn't count. */
  const leave = () => void begin();

  return { store, select, resume, leave };
}
