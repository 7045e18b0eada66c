import { type RefObject, useEffect } from 'react';
import { type FlatList, Platform } from 'react-native';

let rowCount = 0;

/**
 * Has screen readers in browsers go through an inverted list as it is seen: from the oldest row down. Its
 * elements stand the other way round.
 */
export function useReadingOrder(list: RefObject<FlatList | null>, listKey: number): void {
  useEffect(() => {
    if (Platform.OS !== 'web') return;
    void listKey;
    const scroller: HTMLElement | undefined = list.current?.getScrollableNode();
    const content = scroller?.firstElementChild;
    if (!content) return;
    function setOrder(): void {
      const rows = [...content!.children];
      for (const row of rows) row.id ||= `row-${++rowCount}`;
      content!.setAttribute(
        'aria-owns',
        rows
          .map(({ id }) => id)
          .reverse()
          .join(' '),
      );
    }
    setOrder();
    // The list draws only the rows around those in sight.
    const observer = new MutationObserver(setOrder);
    observer.observe(content, { childList: true });
    return () => observer.disconnect();
  }, [list, listKey]);
}
