import { createStore } from 'zustand/vanilla';

import { type ChatConversation, conversationIdOf } from '@/areas/chat';
import { inbox, type SharedChatPayload } from '@/navigation/inbox';
import { type ConversationList, identityOf } from '../conversationList';
import { findLinkedRow } from '../linkedRow';
import type { RowChoice, RowFilter } from '../visibleRows';

export interface MessagesState extends RowChoice {
  /** The open chat, if any. */
  opened: ChatConversation | null;
  /** Content shared by another app, until the person has chosen a chat for it. */
  shared: SharedChatPayload | null;
  isStudioOpen: boolean;
  /** The first visible row when a chat was opened. */
  firstRow: number;
}

/** Opening another chat cancels the pending one. */
const forgetPending = () => inbox.leave({ pendingMessageConvId: undefined });

/** The state of one screen with the list: its search, and the open chat. */
export function createMessagesSession(list: ConversationList, filter: RowFilter) {
  const store = createStore<MessagesState>(() => ({
    filter,
    text: '',
    showsArchived: false,
    isChoosing: false,
    opened: null,
    shared: null,
    isStudioOpen: false,
    firstRow: 0,
  }));
  const { getState: now, setState: set } = store;

  /** The search text isn't kept between contacts and conversations. */
  function setChoosing(isChoosing: boolean): void {
    if (isChoosing !== now().isChoosing) set({ isChoosing, text: '' });
  }

  function open(opened: ChatConversation): void {
    const isOpen = now().opened && identityOf(now().opened ?? {}) === identityOf(opened);
    setChoosing(false);
    if (!isOpen) set({ opened });
  }

  return {
    list,
    store,
    set,
    setChoosing,

    /** All of them: a filter or a search from before would hide some. */
    showArchived() {
      setChoosing(false);
      set({ showsArchived: true, filter: 'all', text: '' });
    },

    /** A tap on a row. Shared content goes to this chat. */
    choose(row: ChatConversation, firstRow = 0) {
      const { shared, isChoosing } = now();
      forgetPending();
      if (shared) {
        const conversationId = conversationIdOf(list.owner, row);
        inbox.leave({ pendingChatReply: { conversationId, ...shared } });
      }
      set({ shared: null, firstRow: isChoosing ? 0 : firstRow });
      open(row);
    },

    /** Opens the requested chat. One that may yet come from the server is waited for. */
    openPending() {
      const { rows, status } = list.store.getState();
      const person = inbox.look('pendingMessagePerson');
      const listed = findLinkedRow(list.owner, rows, {
        conversation: inbox.look('pendingMessageConvId') ?? '',
        person: person?.ovUserId ?? inbox.look('pendingMessageContactUid') ?? '',
      });
      // Their conversation begins with the first message.
      const row = listed ?? (status === 'loading' ? null : person);
      if (!row) return;
      const messageId = inbox.look('pendingMessageId');
      const conversationId = conversationIdOf(list.owner, row);
      inbox.leave({ pendingChatTarget: messageId ? { conversationId, messageId } : undefined });
      open(row);
    },

    /** The person then chooses a chat for it. */
    share(shared: SharedChatPayload) {
      setChoosing(true);
      set({ shared, opened: null });
    },

    /** Back from the chat to the list. */
    leaveChat() {
      forgetPending();
      set({ opened: null });
    },

    openStudio() {
      setChoosing(false);
      set({ isStudioOpen: true });
    },

    openFounded(group: ChatConversation) {
      forgetPending();
      set({ isStudioOpen: false });
      open(group);
    },
  };
}

export type MessagesSession = ReturnType<typeof createMessagesSession>;
