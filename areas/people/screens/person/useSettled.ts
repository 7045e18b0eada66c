import { useEffect, useState } from 'react';

/** The text once it hasn't changed for a while; "" until then. */
export function useSettled(text: string, milliseconds: number): string {
  const [settled, setSettled] = useState(milliseconds ? '' : text);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text), milliseconds);
    return () => clearTimeout(timer);
  }, [text, milliseconds]);
  return settled === text ? text : '';
}
