import type { Fields } from '@/base/fields';
import { storedFolder, storedJson, storedSecret, storedText } from '@/base/storage/storedKey';

/** A conversation that may have unsent messages. */
interface UnsentChat {
  conversationId: string;
  isGroup: boolean;
  contactUid: string;
}

/** What somebody did to a message while the server may not have heard of it. */
export interface MessageChange {
  id: string;
  conversationId: string;
  isGroup: boolean;
  /** The message's id on this phone: the server may not have given it one yet. */
  messageId: string;
  /** Null takes the message back from everyone. */
  patch: Fields | null;
  /** The fields as they were, in case the server refuses. */
  before: Fields;
}

/** Shared by all accounts on the phone. */
export interface ChatSoundPreferences {
  sentEnabled: boolean;
  sentSoundId: string;
  receivedEnabled: boolean;
  receivedSoundId: string;
}

export const unsentKey = storedJson<UnsentChat[]>('orvanta:chat:unsent:v1:', 'account');

/** The accent of groups, by person and group. The server keeps that of direct chats. */
export const groupAccentKey = storedText('orvanta:chat:group-accent:v1:', 'account');

/** What was done to messages and has yet to reach the server, in its order. */
export const changesKey = storedJson<MessageChange[]>('orvanta:chat:changes:v1:', 'account');

/** When this phone last asked what was deleted and edited, by the server's clock. */
export const revisionsKey = storedText('orvanta:chat:deletions:v1:', 'account');

export const CHAT_SOUND_PREFS_KEY = storedJson<ChatSoundPreferences>(
  '@orvanta/chat-interaction-sounds/v1',
  'phone',
);

// The keys of conversations, by person, conversation and version.
export const secureGroupKeyStorageKey = storedSecret('orvanta.group.key.v1.', 'account');
export const secureDirectKeyStorageKey = storedSecret('orvanta.direct.key.v2.', 'account');
/** The version with which this phone wrote last. */
export const secureGroupActiveVersionStorageKey = storedSecret(
  'orvanta.group.active-version.v1.',
  'account',
);

/** Files that this phone has sent. */
export const sentMediaFolder = storedFolder('Orvanta/chat-media', 'account');
/** Files that it has downloaded from messages. */
export const playbackFolder = storedFolder('Orvanta/media-playback', 'account');
