import { useEffect, useState } from 'react';

const patience = 400;

/** True once the component has been there for so long that waiting needs words. Before, they would only flicker. */
export function useIsSlow(): boolean {
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), patience);
    return () => clearTimeout(timer);
  }, []);
  return isSlow;
}
