import { useEffect, useState } from 'react';

const waitingDelay = 400;

/** True after a short delay, so that quick loads don't flash a waiting text. */
export function useIsSlow(): boolean {
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), waitingDelay);
    return () => clearTimeout(timer);
  }, []);
  return isSlow;
}
