import type { StoreApi } from 'zustand/vanilla';

import type { GroupState } from '@/areas/groups/openGroup';
import type { MediaType } from '@/areas/messages/mediaKinds';
import type { ChatMessage, ReplyQuote } from '@/areas/messages/records';
import type { OrvantaRichDocument } from '@/areas/richText';
import type { Fields } from '@/base/fields';
import type { HeldRecording } from '@/store/recordSound';
import type { Tasks } from '@/store/tasks';
import type { ChatAccentId } from './accentThemes';
import type { MediaAsset } from './media/attachment';
import type { VoicePlayback } from './media/voicePlayback';
import type { ShownMessages } from './messages/shownMessages';

/**
 * The person or group that a chat is with. Rows of the conversation list have all of these fields.
 */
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

/** Identifies a conversation on this phone, whether it is open or not. */
export interface ChatRef {
  /** The signed-in person's id. */
  readonly me: string;
  readonly isGroup: boolean;
  /** The id in the phone's storage: a group's own id, or both people's ids joined. */
  readonly conversationId: string;
  /** The other person's id; "" in a group. */
  readonly contactUid: string;
}

/** A picked or shared file that waits for its caption. */
export interface PendingMedia {
  asset: MediaAsset;
  mediaType: MediaType;
}

/** What the recording bar draws. */
export interface RecordingMeter {
  /** In milliseconds. */
  elapsed: number;
  /** The last levels, from 0.1 to 1. */
  levels: readonly number[];
  /** Why it has ended and still waits to be sent; "" while it goes on. */
  ending: string;
}

/** A voice note that is being recorded. */
export interface VoiceRecording {
  meter: StoreApi<RecordingMeter>;
  sound: HeldRecording;
  stopMeter: () => void;
}

/** What a chat shows. Subscribe to the fields that you draw; operations change them. */
export interface ChatState extends GroupState {
  /** The loaded messages, oldest first. Older ones come with `loadOlderMessages`. */
  messages: ChatMessage[];
  /** `messages` without those that the user deleted; during a search only the matches. */
  visibleMessages: ChatMessage[];
  searchQuery: string;
  /**
   * The oldest message that was unread when the chat opened, loaded or not; "" without one.
   */
  firstUnreadId: string;
  localLoaded: boolean;
  /** The list has been laid out at its newest end and may become visible. */
  listRevealed: boolean;
  hasOlderMessages: boolean;
  /** The server was asked for the newest messages, with or without success. */
  newestChecked: boolean;

  /** What is written in the composer. */
  document: OrvantaRichDocument;
  plainText: string;
  richMode: boolean;
  /** The composer's React key: it changes when `document` was replaced from outside. */
  composerKey: number;
  draftSaved: boolean;
  /** The message that the next one answers. A restored draft has only its quote. */
  replyTarget: ChatMessage | ReplyQuote | null;
  /** Chosen for an action on several messages at once. */
  selectedMessageIds: string[];
  /** Stays in sight until the chat is closed. */
  pinnedMessage: ChatMessage | null;
  /** The server is being asked whether this person may be written to. */
  sending: boolean;
  /** Why this person can't be written to; "" if they can. */
  messageRefusal: string;
  pendingMedia: PendingMedia | null;
  captionText: string;
  /** The caption with its formatting; null while it has none. */
  captionDocument: OrvantaRichDocument | null;
  voiceRecording: VoiceRecording | null;

  peerTyping: boolean;
  /** Replaces the header's subtitle while it is set. */
  typingLabel: string | null;

  directMuted: boolean;
  directArchived: boolean;
  /** Read when the menu opens. */
  directBlocked: boolean;
  chatAccentId: ChatAccentId;

  /** Messages can be written. */
  chatKeyReady: boolean;
  /** Why messages can't be written; "" while they can. */
  keyError: string;
  /** Increase it to have the key resolved again. */
  keyResolveTick: number;
}

/**
 * One open conversation. It lives from `openChat` to `close`; for another conversation open another
 * one. Operations take it as their first argument.
 */
export interface ChatSession extends ChatRef {
  readonly conversation: ChatConversation;
  readonly store: StoreApi<ChatState>;
  /** The source of the state's lists. Change it through operations, then call `refreshLists`. */
  readonly shown: ShownMessages;
  readonly voice: VoicePlayback;
  readonly tasks: Tasks;
  isOpen(): boolean;
  /**
   * Saves the draft and releases timers, channels and listeners. Messages on their way still go
   * out.
   */
  close(): void;
}

export interface ComposerSnapshot {
  document: OrvantaRichDocument;
  plainText: string;
}
