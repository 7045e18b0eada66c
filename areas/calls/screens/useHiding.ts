import { useEffect, useState } from 'react';

const hideDelay = 5000;

/** Hides the controls of a video after a while. Returns whether they show, and what shows them. */
export function useHiding(canHide: boolean): [boolean, () => void] {
  const [shownAt, setShownAt] = useState(0);
  const [hiddenSince, setHiddenSince] = useState(-1);
  useEffect(() => {
    if (!canHide) return undefined;
    const timer = setTimeout(() => setHiddenSince(shownAt), hideDelay);
    return () => clearTimeout(timer);
  }, [canHide, shownAt]);
  return [!canHide || hiddenSince !== shownAt, () => setShownAt((count) => count + 1)];
}
