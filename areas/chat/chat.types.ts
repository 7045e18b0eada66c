import type { StoreApi } from 'zustand/vanilla';

import type {
  GroupInfo,
  GroupMemberRow,
  GroupMembershipState,
  GroupPreferences,
} from '@/areas/groups/records';
import type { ChatMessage, ReplyQuote } from '@/areas/messages/records';
import type { OrvantaRichDocument } from '@/areas/richText';
import type { Fields } from '@/base/fields';
import type { ChatAccentId } from './accentThemes';
import type { ShownMessages } from './messages/shownMessages';

/** Whom or what a chat is with. The rows of the conversation list have all of it. */
export interface ChatConversation {
  isGroup?: boolean;
  /** The conversation's id, of a group. */
  uid?: string;
  /** The other person's id, in a direct chat. */
  ovUserId?: string;
  name?: string;
  phone?: string;
  avatar?: string | null;
  groupName?: string;
  groupAvatar?: string;
  isOfficialVuz?: boolean;
  authority?: string;
  vuz?: string;
  conversationMetadata?: Fields;
  /** How many messages wait to be read. */
  unreadCount?: number;
}

/** Names a conversation on this phone, whether it is open or not. */
export interface ChatRef {
  /** The signed-in person's id. */
  readonly me: string;
  readonly isGroup: boolean;
  /** Under which the phone keeps everything of it: a group's id, else both people's ids. */
  readonly conversationId: string;
  /** The other person's id; "" in a group. */
  readonly contactUid: string;
}

/** A picked or shared file that waits for its caption. */
export interface PendingMedia {
  asset: {
    uri: string;
    name: string;
    fileName: string;
    mimeType: string;
    mime: string;
    size?: number;
  };
  mediaType: 'image' | 'video' | 'audio' | 'file';
}

/** What a chat shows. Subscribe to the fields that you draw; operations change them. */
export interface ChatState {
  /** The loaded messages, oldest first. Older ones come with `loadOlderMessages`. */
  messages: ChatMessage[];
  /** Those of them that show: without what the user deleted, and while searching only what matches. */
  visibleMessages: ChatMessage[];
  searchQuery: string;
  /** The oldest message that was unread when the chat opened; "" without one. */
  firstUnreadId: string;
  localLoaded: boolean;
  /** The list may be seen: until then it is laid out unseen, at its newest end. */
  listRevealed: boolean;
  hasOlderMessages: boolean;
  /** The server was asked for the newest messages, with or without success. */
  newestChecked: boolean;

  /** What is written in the composer. */
  document: OrvantaRichDocument;
  plainText: string;
  richMode: boolean;
  /** Changes whenever the composer has to show `document` anew: make it the composer's React key. */
  composerKey: number;
  draftSaved: boolean;
  /** What the next message answers: a message of the list, or the quote that a draft had kept. */
  replyTarget: ChatMessage | ReplyQuote | null;
  /** A send is being checked. The composer is free again before the message goes out. */
  sending: boolean;
  /** Why the server lets nobody write to this person; "" while it does. */
  messageRefusal: string;
  pendingMedia: PendingMedia | null;
  captionText: string;

  peerTyping: boolean;
  /** Takes the place of the header's subtitle while it is set. */
  typingLabel: string | null;

  directMuted: boolean;
  /** The person has blocked the other one, as far as was known when the menu opened. */
  directBlocked: boolean;
  chatAccentId: ChatAccentId;

  /** Only groups have the following. */
  groupInfo: GroupInfo | null;
  groupInfoLoading: boolean;
  groupMembers: GroupMemberRow[];
  groupPreferences: GroupPreferences;
  membershipState: GroupMembershipState | null;
  /** The membership is known, if only from the phone's copy. True in a direct chat. */
  membershipChecked: boolean;

  /** Messages can be written. */
  chatKeyReady: boolean;
  /** Why they can't; "" while there is nothing to say. */
  keyError: string;
  /** Changes when the key has to be looked for again. */
  keyResolveTick: number;
}

/**
 * One open conversation. It lives from `openChat` to `close`; for another conversation open another
 * one. Operations take it as their first argument.
 */
export interface ChatSession extends ChatRef {
  readonly conversation: ChatConversation;
  readonly store: StoreApi<ChatState>;
  /** What the state's lists are made of. Operations change it. */
  readonly shown: ShownMessages;
  isOpen(): boolean;
  /** Stores the draft and releases timers, channels and listeners. What is being sent goes on. */
  close(): void;
}

/** What the composer holds at one moment. */
export interface ComposerSnapshot {
  document: OrvantaRichDocument;
  plainText: string;
}
