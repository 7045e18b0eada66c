import { useEffect, useState } from 'react';

import { serverNow } from '@/server/clock';

const left = (time: number) => Math.max(0, Math.ceil((time - serverNow()) / 1000));

/** Counts down to a time of the server, in milliseconds. */
export function useSecondsUntil(time: number): number {
  const [seconds, setSeconds] = useState(() => left(time));
  useEffect(() => {
    const tick = () => setSeconds(left(time));
    tick();
    const timer = setInterval(tick, 250);
    return () => clearInterval(timer);
  }, [time]);
  return seconds;
}
