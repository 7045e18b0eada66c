import {
  createContext,
  type PropsWithChildren,
  type ReactNode,
  use,
  useLayoutEffect,
  useState,
} from 'react';

const CountHeader = createContext<(change: 1 | -1) => void>(() => {});

/** Says that a page has a header of its own, which leads back. */
export function useOwnHeader(isOwn = true): void {
  const count = use(CountHeader);
  useLayoutEffect(() => {
    if (!isOwn) return undefined;
    count(1);
    return () => count(-1);
  }, [count, isOwn]);
}

/** Shows the header only above pages without one of their own. */
export function BelowHeader({ header, children }: PropsWithChildren<{ header: ReactNode }>) {
  const [ownHeaders, setOwnHeaders] = useState(0);
  const [count] = useState(() => (change: 1 | -1) => setOwnHeaders((now) => now + change));
  return (
    <>
      {ownHeaders === 0 && header}
      <CountHeader value={count}>{children}</CountHeader>
    </>
  );
}
