import type { ViewToken } from 'react-native';
import { createStore } from 'zustand/vanilla';

import type { ChatMessage } from '@/areas/messages/records';
import type { ChatSession } from '../..';

export interface ListView {
  /** The time of the oldest message in view. */
  since: number;
  hasSeenUnread: boolean;
}

/** What is in view. A store of its own, so that scrolling redraws nothing else. */
export function createListView({ store: chatStore }: ChatSession) {
  const store = createStore<ListView>(() => ({ since: 0, hasSeenUnread: false }));
  return {
    store,
    update({ viewableItems }: { viewableItems: ViewToken<ChatMessage>[] }) {
      const { firstUnreadId } = chatStore.getState();
      const isUnreadInView = viewableItems.some(({ item }) => item.id === firstUnreadId);
      store.setState({
        since: Math.min(...viewableItems.map(({ item }) => item.ts ?? Infinity)),
        hasSeenUnread: store.getState().hasSeenUnread || isUnreadInView,
      });
    },
  };
}
