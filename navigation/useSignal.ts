import { useEffect, useEffectEvent } from 'react';

/** Acts once for each change of a counter to a value other than 0. */
export function useSignal(signal = 0, act: () => void): void {
  const onSignal = useEffectEvent(act);
  useEffect(() => {
    if (signal !== 0) onSignal();
  }, [signal]);
}
