import { useCallback, useState } from 'react';

const none = { messages: 0, calls: 0, contacts: 0, archived: 0, newGroup: 0, addContact: 0 };

type Signals = typeof none;

/** Counters by which one part asks another to do something once: it acts whenever one has risen. */
export function useSignals(): [Signals, (name: keyof Signals) => void] {
  const [signals, setSignals] = useState(none);
  const raise = useCallback(
    (name: keyof Signals) => setSignals((old) => ({ ...old, [name]: old[name] + 1 })),
    [],
  );
  return [signals, raise];
}
