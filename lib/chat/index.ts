import type { ContactPresence } from '../presence/contactPresence';
import type { SharedChatPayload } from '../navigation/handOff';
import type { ChatMessage, ReplyQuote, RichNode } from '../messages/records';
import type { ChatAccentId } from './accentThemes';
import type { ChatConversation, ChatSession, ChatState, ComposerSnapshot } from './chat.types';

export {
  type ChatAccentId,
  type ChatAccentTheme,
  chatAccentThemes,
  defaultChatAccent,
} from './accentThemes';
export type {
  ChatConversation,
  ChatSession,
  ChatState,
  ComposerSnapshot,
  PendingMedia,
} from './chat.types';

// The declarations below are being filled in, each in a file of its own. Names and arguments stay.

/** Opens a conversation for the signed-in person. Draw from its store; close it when the screen goes. */
export declare function openChat(options: {
  me: string;
  conversation: ChatConversation;
}): ChatSession;

// ---- The composer

/** Every change of the composer. A plain field gives only its text. */
export declare function handleTextChange(
  chat: ChatSession,
  plainText: string,
  document?: RichNode,
): void;
export declare function setRichMode(chat: ChatSession, richMode: boolean): void;
export declare function setReplyTarget(
  chat: ChatSession,
  target: ChatMessage | ReplyQuote | null,
): void;
/**
 * Sends what the composer holds, or the snapshot that a rich editor took of itself. Resolves when
 * the message is safe on the phone (true), or when nothing was sent (false) and the person knows why.
 */
export declare function sendText(chat: ChatSession, snapshot?: ComposerSnapshot): Promise<boolean>;
/** Puts what another app has shared below the draft, or makes it the pending attachment. */
export declare function applySharedPayload(
  chat: ChatSession,
  payload: SharedChatPayload,
): Promise<void>;

// ---- The list

/** Call it when the list comes near its oldest end. Calls during a load do nothing. */
export declare function loadOlderMessages(chat: ChatSession): Promise<void>;
/** Loads older messages until this one is there. False when it can't be found. */
export declare function loadUntilMessage(chat: ChatSession, reference: string): Promise<boolean>;
/** Sends a failed or waiting message again, as it was encrypted. */
export declare function retryMessage(chat: ChatSession, message: ChatMessage): Promise<void>;
/** Searches everything that the phone keeps of the conversation. */
export declare function searchMessages(chat: ChatSession, query: string): void;
export declare function clearFirstUnread(chat: ChatSession): void;
/** Whether a link, a notification or a quote means this message. */
export declare function messageMatchesReference(message: ChatMessage, reference: string): boolean;

// ---- Settings

export declare function selectChatAccent(chat: ChatSession, id: ChatAccentId): Promise<void>;
export declare function handleMuteChat(chat: ChatSession): Promise<void>;
export declare function handleArchiveChat(chat: ChatSession): Promise<void>;
export declare function handleDisappearingMessages(chat: ChatSession): Promise<void>;
export declare function handleBlockUser(chat: ChatSession): Promise<void>;

// ---- What the state says. All of these are cheap enough for a selector.

export declare function mayParticipate(chat: ChatSession, state: ChatState): boolean;
/** A card takes the composer's place. */
export declare function composerLocked(chat: ChatSession, state: ChatState): boolean;
export declare function participationLockText(chat: ChatSession, state: ChatState): string;
/** The line below the name in a direct chat; "" in a group. */
export declare function headerStatusLabel(
  chat: ChatSession,
  presence: ContactPresence | null,
): string;
export declare function isOfficialChannel(conversation: ChatConversation): boolean;

// ---- Texts

/** "14:05" in the phone's own way; "" without a time. */
export declare function fmtTime(time: number | undefined): string;
/** "Mon, Jan 5" in the phone's own way; "" without a time. */
export declare function fmtDateDivider(time: number | undefined): string;

// ---- Notifications

/** What a push says about one message. */
export interface ChatPush {
  /** The reference of the conversation: a group's id, or both people's ids. */
  conversationId: string;
  /** The other person's id; "" in a group. */
  contactUid: string;
  messageId: string;
  messageType: string;
  /** In milliseconds. */
  timestamp: number;
  encryptedPreview: string;
  keyVersion: number;
}

/** Asks the services to tell the other side of a stored message. Never fails: false says it didn't work. */
export declare function sendChatPushNotification(push: ChatPush): Promise<boolean>;

/** The words of a push's preview, opened with the keys that this phone keeps; "" without a key. */
export declare function decryptPushPreview(
  me: string,
  push: { conversationId: string; encryptedPreview: string; keyVersion: number },
): Promise<string>;
