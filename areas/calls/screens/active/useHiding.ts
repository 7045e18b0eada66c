import { useEffect, useState } from 'react';

const hideDelay = 5000;

/** Hides the controls of a video after a while. Returns whether they show, and what shows them. */
export function useHiding(canHide: boolean): [boolean, () => void] {
  const [isHidden, setHidden] = useState(false);
  const [timesShown, setTimesShown] = useState(0);
  // Showing them again restarts the time.
  useEffect(() => {
    if (!canHide) return undefined;
    const timer = setTimeout(() => setHidden(true), hideDelay);
    return () => {
      clearTimeout(timer);
      setHidden(false);
    };
  }, [canHide, timesShown]);
  return [!isHidden, () => setTimesShown((count) => count + 1)];
}
