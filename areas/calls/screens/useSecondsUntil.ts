import { useEffect, useState } from 'react';

const left = (time: number) => Math.max(0, Math.ceil((time - Date.now()) / 1000));

/** Counts down to a time in milliseconds. */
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
