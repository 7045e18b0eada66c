import { useEffect, useState } from 'react';

import { secondsUntil } from '@/base/dates';
import { serverNow } from './clock';

/** Counts down to a time of the server, in milliseconds. */
export function useSecondsUntil(time: number): number {
  const [seconds, setSeconds] = useState(() => secondsUntil(time, serverNow()));
  useEffect(() => {
    const tick = () => setSeconds(secondsUntil(time, serverNow()));
    tick();
    const timer = setInterval(tick, 250);
    return () => clearInterval(timer);
  }, [time]);
  return seconds;
}
