import { createStore } from 'zustand/vanilla';

import { latestOnly } from '@/base/async';
import { lastServiceKey } from './storedKeys';

/** What covers the Services screen: the wallet or nothing. */
type ServiceSelection = 'cofra' | null;

/** Reopens the wallet after a restart. Never fails. */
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

  /** Reopens the wallet if it was open. Only for the visible screen. */
  async function resume(): Promise<void> {
    const isCurrent = begin();
    const stored = await lastServiceKey.get().catch(() => null);
    if (!stored || !isCurrent()) return;
    if (stored === 'cofra') store.setState({ selection: stored });
    else await rememberServiceSelection(null);
  }

  /** Ignores a running `resume`. */
  const leave = () => void begin();

  return { store, select, resume, leave };
}
