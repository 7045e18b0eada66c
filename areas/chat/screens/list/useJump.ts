import { type RefObject, useRef, useState } from 'react';
import type { FlatList } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { messageMatchesReference } from '../..';

const markTime = 2200;
/** Time for rows to be drawn. */
const stepTime = 60;
/** Nobody needs to see what lies on a longer way. */
const farRows = 60;
/** How many newer messages the list has below the one that it was led to. */
const rowsBelow = 30;
/** Added in small steps: browsers keep the rows in view where they are only if those still exist. */
const pageRows = 15;

/**
 * Leads to single messages of the list, and marks them for a moment. On the way to one far back the
 * list would have to draw every row. Instead it begins anew a little below that message, and gets
 * the newer ones back as they are scrolled to.
 */
export function useJump(
  list: RefObject<FlatList<ChatMessage> | null>,
  newestFirst: readonly ChatMessage[],
) {
  const [highlightedMessageId, setHighlightedMessageId] = useState('');
  const [startId, setStartId] = useState('');
  const [listKey, setListKey] = useState(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // A search may have left out the message.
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
    /** How many of the newest messages the list leaves out for now. */
    start,
    /** Enough to reach the message that it was led to. */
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
    /** A list can only go where it has drawn everything on the way. */
    goOn(missed: { index: number; highestMeasuredFrameIndex: number }): void {
      list.current?.scrollToIndex({ index: missed.highestMeasuredFrameIndex, animated: false });
      setTimeout(
        () => list.current?.scrollToIndex({ index: missed.index, viewPosition: 0.5 }),
        stepTime,
      );
    },
  };
}
