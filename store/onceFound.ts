import type { StoreApi } from 'zustand/vanilla';

interface Wanted<Found> {
  /** What the store's list has by now. */
  find: () => Found | undefined;
  /** False once the person has gone on with something else. */
  isWaiting: () => boolean;
  open: (found: Found) => void;
}

/** Opens what somebody was told of, as soon as its list has it. */
export function onceFound<Found>(
  { subscribe }: Pick<StoreApi<unknown>, 'subscribe'>,
  { find, isWaiting, open }: Wanted<Found>,
): void {
  let isDone = false;
  let stop = () => {};
  const look = () => {
    const found = isDone || !isWaiting() ? undefined : find();
    if (found === undefined && isWaiting()) return;
    // Opening it may change the store, too.
    isDone = true;
    stop();
    if (found !== undefined) open(found);
  };
  look();
  if (!isDone) stop = subscribe(look);
}
