import {
  createContext,
  type PropsWithChildren,
  type ReactNode,
  use,
  useLayoutEffect,
  useState,
} from 'react';

type CountHeaders = (change: 1 | -1) => void;

const nobodyCounts: CountHeaders = () => {};

export const CountHeader = createContext(nobodyCounts);

/** Whether there is a header above the page, which hides while the page shows its own. */
export const useIsBelowHeader = (): boolean => use(CountHeader) !== nobodyCounts;

/** Says that a page has a header of its own, which leads back. */
export function useOwnHeader(isOwn = true): void {
  const count = use(CountHeader);
  useLayoutEffect(() => {
    if (!isOwn) return undefined;
    count(1);
    return () => count(-1);
  }, [count, isOwn]);
}

/** Whether a page below shows a header of its own, and the value with which `CountHeader` finds out. */
export function useHeadersBelow(): [boolean, CountHeaders] {
  const [ownHeaders, setOwnHeaders] = useState(0);
  const [count] = useState(() => (change: 1 | -1) => setOwnHeaders((now) => now + change));
  return [ownHeaders > 0, count];
}

/** Shows the header only above pages without one of their own. */
export function BelowHeader({ header, children }: PropsWithChildren<{ header: ReactNode }>) {
  const [isCovered, count] = useHeadersBelow();
  return (
    <>
      {!isCovered && header}
      <CountHeader value={count}>{children}</CountHeader>
    </>
  );
}
