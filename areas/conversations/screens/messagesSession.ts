import { createStore } from 'zustand/vanilla';

import type { ChatConversation } from '@/areas/chat';
import { handOff, type SharedChatPayload } from '@/navigation/handOff';
import { type ChatLink, findLinkedRow } from '../chatLink';
import { type ConversationList, identityOf } from '../conversationList';
import type { RowChoice, RowFilter } from '../visibleRows';

export interface MessagesState extends RowChoice {
  /** The conversation whose chat shows in the list's place. */
  opened: ChatConversation | null;
  /** A message to go to in that chat. */
  targetMessageId: string;
  /** What another app shared, until a chat has taken it. */
  shared: SharedChatPayload | null;
  /** The open chat was chosen to get it. */
  isSharing: boolean;
  isStudioOpen: boolean;
  /** The uppermost row when the list was last left for a chat. */
  firstRow: number;
}

/** One place that shows the list: what is searched there, and which chat is open. */
export function createMessagesSession(list: ConversationList, filter: RowFilter) {
  const store = createStore<MessagesState>(() => ({
    filter,
    text: '',
    showsArchived: false,
    isChoosing: false,
    opened: null,
    targetMessageId: '',
    shared: null,
    isSharing: false,
    isStudioOpen: false,
    firstRow: 0,
  }));
  const { getState: now, setState: set } = store;
  let lastLink = '';
  let lastShare = '';

  /** What was looked for among the contacts says nothing about the conversations. */
  function setChoosing(isChoosing: boolean): void {
    if (isChoosing !== now().isChoosing) set({ isChoosing, text: '' });
  }

  function open(opened: ChatConversation, more: Partial<MessagesState> = {}): void {
    const isOpen = now().opened && identityOf(now().opened ?? {}) === identityOf(opened);
    setChoosing(false);
    set({ ...more, ...(!isOpen && { opened }) });
  }

  return {
    list,
    store,
    set,
    setChoosing,

    /** Somebody chose this row. What was shared goes there, and nowhere else. */
    choose(row: ChatConversation, firstRow = 0) {
      const { shared, isChoosing } = now();
      const isSharing = shared !== null;
      open(row, { targetMessageId: '', isSharing, firstRow: isChoosing ? 0 : firstRow });
    },

    /** Another place hands a person over. */
    openContact(contact: ChatConversation) {
      const { rows } = list.store.getState();
      const row = rows.find((one) => identityOf(one) === identityOf(contact));
      open(row ?? contact, { targetMessageId: '', isSharing: false });
    },

    /** Opens what the route or a notification names. Returns whether it has been found. */
    followLink(route: ChatLink): boolean {
      const link: ChatLink = {
        conversation: route.conversation || handOff.pendingMessageConvId || '',
        person: route.person,
        message: route.message || handOff.pendingMessageId || '',
      };
      const key = link.conversation || link.person ? Object.values(link).join('|') : '';
      if (!key || key === lastLink) {
        lastLink = key;
        return false;
      }
      const row = findLinkedRow(list.owner, list.store.getState().rows, link);
      if (!row) return false;
      lastLink = key;
      // The chat itself takes up a reply, if it is the one that the reply is for.
      if (!handOff.pendingChatReply) handOff.pendingMessageConvId = null;
      handOff.pendingMessageId = null;
      open(row, { targetMessageId: link.message, isSharing: false });
      return true;
    },

    /** Each sharing has another token. The person then chooses who gets it. */
    takeShared(token: string) {
      if (token === lastShare) return;
      lastShare = token;
      const shared = handOff.pendingSharedChatPayload;
      if (!shared) return;
      setChoosing(true);
      set({ shared, opened: null, isSharing: false });
    },

    finishSharing() {
      handOff.pendingSharedChatPayload = null;
      set({ shared: null, isSharing: false });
    },

    /** Back from the chat to the list. The same link may open the chat again. */
    leaveChat() {
      handOff.pendingMessageConvId = null;
      handOff.pendingMessageId = null;
      lastLink = '';
      set({ opened: null, targetMessageId: '', isSharing: false });
    },

    forgetTarget: () => set({ targetMessageId: '' }),

    openStudio() {
      setChoosing(false);
      set({ filter: 'groups', isStudioOpen: true });
    },
  };
}

export type MessagesSession = ReturnType<typeof createMessagesSession>;
