import { storedFolder, storedJson, storedSecret, storedText } from '@/base/storage/storedKey';
import type { MessageChange } from './actions/changes';
import type { Waiting } from './sending/outbox';
import type { ChatSoundPreferences } from './sounds/soundPreferences';

export const unsentKey = storedJson<Waiting[]>('orvanta:chat:unsent:v1:', 'account');

/** The accent of groups, by person and group. The server keeps that of direct chats. */
export const groupAccentKey = storedText('orvanta:chat:group-accent:v1:', 'account');

/** What was done to messages and has yet to reach the server, in its order. */
export const changesKey = storedJson<MessageChange[]>('orvanta:chat:changes:v1:', 'account');

/** When this phone last asked what was deleted, by the server's clock. */
export const deletionsKey = storedText('orvanta:chat:deletions:v1:', 'account');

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
