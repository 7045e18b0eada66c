import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef } from 'react';

/**
 * For the `ref` of a list with a search or a filter: each new choice shows what it finds from the top.
 * Otherwise the list stays at the row that was in view.
 */
export function useFromTop<Row>(choice: string) {
  const list = useRef<FlashListRef<Row>>(null);
  const latest = useRef(choice);
  useEffect(() => {
    if (latest.current === choice) return;
    latest.current = choice;
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [choice]);
  return list;
}
