/*
 * Builds the session that one open conversation lives in: a store with fresh state, a task group,
 * the shown messages and a voice player. openChat works out the conversation's id, assembles the
 * session and then starts the chat's jobs on it. Closing the session takes it down again, and the
 * screen that opened it has to do so.
 */
import { createStore } from 'zustand/vanilla';

import { newGroupState } from '@/areas/groups/openGroup';
import { convId } from '@/areas/messages/directConversationKey';
import { EMPTY_ORVANTA_RICH_DOCUMENT } from '@/areas/richText';
import { createTasks } from '@/store/tasks';
import { defaultChatAccent } from './accentThemes';
import type { ChatConversation, ChatSession, ChatState } from './chat.types';
import { clearTyping } from './composer/typing';
import { chatJobs } from './jobs/chatJobs';
import { runJobs } from './jobs/runJobs';
import { cancelVoiceNote } from './media/voiceNote';
import { createVoicePlayback } from './media/voicePlayback';
import { ShownMessages } from './messages/shownMessages';

/**
 * A function rather than a constant, so each opened chat starts with its own arrays and its own
 * group part.
 */
const newState = (isGroup: boolean): ChatState => ({
  messages: [],
  visibleMessages: [],
  searchQuery: '',
  firstUnreadId: '',
  localLoaded: false,
  listRevealed: false,
  hasOlderMessages: true,
  newestChecked: false,

  document: EMPTY_ORVANTA_RICH_DOCUMENT,
  plainText: '',
  richMode: false,
  composerKey: 0,
  draftSaved: true,
  replyTarget: null,
  selectedMessageIds: [],
  pinnedMessage: null,
  sending: false,
  messageRefusal: '',
  pendingMedia: null,
  captionText: '',
  captionDocument: null,
  voiceRecording: null,

  peerTyping: false,
  typingLabel: null,

  directMuted: false,
  directArchived: false,
  directBlocked: false,
  chatAccentId: defaultChatAccent,

  ...newGroupState(isGroup),

  chatKeyReady: false,
  keyError: '',
  keyResolveTick: 0,
});

/** The key of a conversation on this phone: a group's id, or both people's ids. */
export const conversationIdOf = (
  me: string,
  { isGroup, uid = '', ovUserId = '' }: ChatConversation,
): string => (isGroup ? uid : convId(me, ovUserId.trim()));

/** Opens a conversation. Draw from its store, and close it with the screen. */
export function openChat({
  me,
  conversation,
}: {
  me: string;
  conversation: ChatConversation;
}): ChatSession {
  const isGroup = conversation.isGroup === true;
  // Empty for a group, and for a direct chat whose contact has no id. Trimmed as in
  // conversationIdOf, so " ab " counts as "ab" in both.
  const contactUid = isGroup ? '' : (conversation.ovUserId?.trim() ?? '');
  let isOpen = true;
  const chat: ChatSession = {
    me,
    conversation,
    isGroup,
    contactUid,
    conversationId: conversationIdOf(me, conversation),
    store: createStore<ChatState>(() => newState(isGroup)),
    tasks: createTasks(),
    shown: new ShownMessages(),
    voice: createVoicePlayback(),
    isOpen: () => isOpen,
    close() {
      // A second call ends here, so nothing below is stopped twice.
      if (!isOpen) return;
      // Set before the steps below, so that whatever they set off already gets false from
      // isOpen().
      isOpen = false;
      clearTyping(chat);
      cancelVoiceNote(chat);
      chat.voice.close();
      chat.tasks.close();
      stopJobs();
    },
  };
  // Comes last because the jobs are handed the finished session. close() uses stopJobs, so it must
  // not be called before runJobs has returned.
  const stopJobs = runJobs(chat, chatJobs);
  return chat;
}
