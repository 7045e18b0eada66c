import { type RefObject, useRef, useState } from 'react';
import type { FlatList } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { messageMatchesReference } from '../..';

const markTime = 2200;
/** Time for the list to draw its rows. */
const stepTime = 60;
/** Beyond this distance the list jumps instead of scrolling there. */
const farRows = 60;
/** How many newer messages are drawn below the target of a jump. */
const rowsBelow = 30;
/**
 * Newer messages are added in steps of this size. Browsers keep the scroll position only while the
 * rows in view stay drawn.
 */
const pageRows = 15;

/**
 * Jumps to a message and highlights it. To reach a distant one the list would have to draw every
 * row in between; instead it restarts a little below the target and adds the newer messages as they
 * are scrolled to.
 */
export function useJump(
  list: RefObject<FlatList<ChatMessage> | null>,
  newestFirst: readonly ChatMessage[],
) {
  const [highlightedMessageId, setHighlightedMessageId] = useState('');
  const [startId, setStartId] = useState('');
  const [listKey, setListKey] = useState(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // The message may be missing from search results: then 0.
  const start = startId
    ? Math.max(
        0,
        newestFirst.findIndex(({ id }) => id === startId),
      )
    : 0;

  const startAt = (index: number) => setStartId(index > 0 ? (newestFirst[index]?.id ?? '') : '');

  function startAnewAt(index: number): void {
    startAt(index);
    setListKey((key) => key + 1);
  }

  return {
    /** How many of the newest messages are left out for now. */
    start,
    /** Enough rows to include the target of a jump. */
    firstRows: start ? rowsBelow + pageRows : 18,
    listKey,
    highlightedMessageId,
    show(reference: string): void {
      const position = newestFirst.findIndex((one) => messageMatchesReference(one, reference));
      const message = newestFirst[position];
      if (!message) return;
      setHighlightedMessageId(message.id);
      clearTimeout(timer.current);
      timer.current = setTimeout(() => setHighlightedMessageId(''), markTime);
      const isNear = position >= start && position - start <= farRows;
      const first = isNear ? start : Math.max(0, position - rowsBelow);
      const goTo = () =>
        list.current?.scrollToIndex({
          index: position - first,
          viewPosition: 0.5,
          animated: isNear,
        });
      if (isNear) return goTo();
      startAnewAt(first);
      setTimeout(goTo, stepTime);
    },
    showLatest(): void {
      if (start) startAnewAt(0);
      else list.current?.scrollToOffset({ offset: 0 });
    },
    showNewer: () => startAt(start - pageRows),
    /** The list can only scroll as far as it has measured: go there first, then try again. */
    goOn(missed: { index: number; highestMeasuredFrameIndex: number }): void {
      list.current?.scrollToIndex({ index: missed.highestMeasuredFrameIndex, animated: false });
      setTimeout(
        () => list.current?.scrollToIndex({ index: missed.index, viewPosition: 0.5 }),
        stepTime,
      );
    },
  };
}
