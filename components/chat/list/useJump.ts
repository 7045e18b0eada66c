import { type RefObject, useRef, useState } from 'react';
import type { FlatList } from 'react-native';

import { messageMatchesReference } from '@/lib/chat';
import type { ChatMessage } from '@/lib/messages/records';

const markTime = 2200;
/** Time for the rows on the way to be drawn. */
const stepTime = 60;

/** Leads to single messages of the list, and marks them for a moment. */
export function useJump(
  list: RefObject<FlatList<ChatMessage> | null>,
  messages: readonly ChatMessage[],
) {
  const [markedId, setMarkedId] = useState('');
  const [isOnTheWay, setOnTheWay] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  function goTo(index: number, isFar = false): void {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      setMarkedId('');
      setOnTheWay(false);
    }, markTime);
    list.current?.scrollToIndex({ index, viewPosition: 0.5, animated: !isFar });
  }

  return {
    markedId,
    isOnTheWay,
    show(reference: string): void {
      const index = messages.findIndex((message) => messageMatchesReference(message, reference));
      const message = messages[index];
      if (!message) return;
      setMarkedId(message.id);
      goTo(index);
    },
    /** A list can only go where it has drawn everything on the way. */
    goOn({
      index,
      highestMeasuredFrameIndex,
    }: {
      index: number;
      highestMeasuredFrameIndex: number;
    }) {
      setOnTheWay(true);
      list.current?.scrollToIndex({ index: highestMeasuredFrameIndex, animated: false });
      clearTimeout(timer.current);
      timer.current = setTimeout(() => goTo(index, true), stepTime);
    },
  };
}
