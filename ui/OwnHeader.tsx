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

/** Whether somebody else's header stands above, which hides for pages with one of their own. */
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

/** Whether a page within `CountHeader` has a header of its own, and the value for that. */
export function useOwnHeaders(): [boolean, CountHeaders] {
  const [ownHeaders, setOwnHeaders] = useState(0);
  const [count] = useState(() => (change: 1 | -1) => setOwnHeaders((now) => now + change));
  return [ownHeaders > 0, count];
}

/** Shows the header only above pages without one of their own. */
export function BelowHeader({ header, children }: PropsWithChildren<{ header: ReactNode }>) {
  const [isCovered, count] = useOwnHeaders();
  return (
    <>
      {!isCovered && header}
      <CountHeader value={count}>{children}</CountHeader>
    </>
  );
}
