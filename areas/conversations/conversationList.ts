import type { StoreApi } from 'zustand/vanilla';

import { type ChatConversation, conversationIdOf } from '@/areas/chat';
import { onMessagesRestored } from '@/areas/messages/restoredMessages';
import { subscribeToLocalContacts } from '@/areas/people/contacts/localContacts';
import { failureOf } from '@/base/failure';
import type { List } from '@/base/list';
import { onAppPhaseChange } from '@/platform/app/appState';
import { hasOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { type ConversationListState, createListSession } from './listSession';
import { type ConversationListRow, identityOf } from './mergeRows';
import { connectList, type ListConnection } from './online/connection';
import { readContacts, readMessages, readPhone, readRestored } from './onPhone/fromPhone';

export type { ConversationListState } from './listSession';
export { type ConversationListRow, identityOf };

export interface ConversationList extends List<ConversationListRow> {
  readonly owner: string;
  readonly store: StoreApi<ConversationListState>;
  /** Keeps the list up to date until the returned function is called. */
  follow(): () => void;
  /**
   * A follower that isn't seen calls it until it is again. Nothing new is loaded once all of them
   * have.
   */
  pause(): () => void;
  /** Call it whenever the list comes into view. */
  refreshOnView(): void;
  /** Call it when a chat opens, and the returned function when it closes. */
  enterChat(conversation: ChatConversation): () => void;
}

function createConversationList(owner: string): ConversationList {
  const session = createListSession(owner);
  const openChats = new Set<string>();
  let connection: ListConnection | null = null;
  let followers = 0;
  let pauses = 0;
  let ends: (() => void)[] = [];

  function connect(): void {
    // Right after a change of accounts the first one's list may still exist.
    const isOnline = useAppStore.getState().user?.ovUserId === owner && hasOnlineAccess();
    if (isOnline === Boolean(connection)) return;
    connection?.close();
    connection = isOnline ? connectList(session) : null;
    updateLive();
  }

  const updateLive = () => connection?.setLive(pauses < followers);

  function addPause(count: 1 | -1): void {
    pauses += count;
    updateLive();
  }

  function start(): void {
    session.isFollowed = true;
    void refresh();
    ends = [
      subscribeToLocalContacts(owner, () => void readContacts(session)),
      onMessagesRestored((restoredOwner) => {
        if (restoredOwner === owner) void readRestored(session);
      }),
      useAppStore.subscribe(connect),
      onAppPhaseChange((phase) => {
        if (phase === 'active') connection?.refresh();
        // The phone may end the app in the background: save the latest previews now.
        else for (const messagesKey of openChats) void readMessages(session, messagesKey);
      }),
    ];
    connect();
  }

  function stop(): void {
    session.isFollowed = false;
    for (const end of ends) end();
    connection?.close();
    connection = null;
  }

  async function refresh(): Promise<void> {
    connection?.refresh();
    try {
      await readPhone(session);
    } catch (error) {
      const { kind, message } = failureOf(error, 'Your conversations could not be loaded.');
      session.store.setState({ status: kind, problem: message });
    }
  }

  return {
    owner,
    store: session.store,
    refresh,
    // All conversations are there at once.
    loadMore: async () => {},
    follow() {
      if (followers++ === 0) start();
      else updateLive();
      return () => {
        if (--followers === 0) stop();
        else updateLive();
      };
    },
    pause() {
      addPause(1);
      return () => addPause(-1);
    },
    refreshOnView: () => connection?.refreshOnView(),
    enterChat(conversation) {
      const messagesKey = conversationIdOf(owner, conversation);
      openChats.add(messagesKey);
      return () => {
        openChats.delete(messagesKey);
        void readMessages(session, messagesKey);
        // No change feed reports muting and archiving.
        connection?.refresh();
      };
    },
  };
}

let latest: ConversationList | undefined;

/** One list per account, shared by all screens. */
export function conversationListOf(owner: string): ConversationList {
  if (latest?.owner !== owner) latest = createConversationList(owner);
  return latest;
}
