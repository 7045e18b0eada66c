/*
 * Changes how one person has set up a chat. For a direct chat, a queued task reads the stored
 * record, merges the change into it and writes the whole back; the store then shows what was
 * stored. Groups send mute and archive to the group service instead, and the store is patched once
 * that has succeeded.
 */
import { setGroupPersonalPreferences } from '@/areas/groups/groupService';
import {
  type ChatSettings,
  getChatSettings,
  upsertChatSettings,
} from '@/areas/messages/repositories/conversationsRepository';
import { tellBriefly } from '@/base/alerts/briefNotice';
import { keyedQueue } from '@/base/async';
import { reasonOf } from '@/server/requestErrors';
import type { ChatAccentId } from '../accentThemes';
import type { ChatSession } from '../chat.types';
import { groupAccentKey } from '../storedKeys';
import { cleanupExpiredMessages } from './expiry';

/**
 * The names are those of the stored record, as a change is spread over it.
 */
interface SettingChange {
  muted?: boolean;
  archived?: boolean;
  disappearing_messages?: '24h';
  theme?: ChatAccentId;
}

/** All settings are stored together: a change must see the one before it. */
const enqueue = keyedQueue();

/** Does nothing in a group. Rejects with a sentence for people. */
async function updateChatSetting(chat: ChatSession, change: SettingChange): Promise<void> {
  const { me, contactUid, conversationId, isGroup } = chat;
  if (isGroup) return;
  const store = async () => {
    // Has to be read inside the queued task. Read before queueing, muting and archiving at once
    // would start from the same record, and the later write would undo the earlier.
    const current = await getChatSettings(me, contactUid);
    // Spreading null adds nothing, so the first change creates the record. The ids come last and
    // win over whatever was read.
    return upsertChatSettings({
      ...current,
      ...change,
      owner_uid: me,
      contact_uid: contactUid,
      conversation_id: conversationId,
    });
  };
  try {
    const stored = await enqueue(`${me} ${contactUid}`, store);
    if (stored) showSettings(chat, stored);
  } catch (error) {
    // Logged here because the error thrown next carries only the sentence for people.
    console.warn('[ChatView] chat setting could not be stored', error);
    throw new Error(reasonOf(error));
  }
}

export const showSettings = ({ store }: ChatSession, settings: ChatSettings): void =>
  store.setState({
    directMuted: settings.muted === true,
    directArchived: settings.archived === true,
  });

const directState = { muted: 'directMuted', archived: 'directArchived' } as const;

/** Resolves to how it is now. */
async function toggleDirect(chat: ChatSession, name: 'muted' | 'archived'): Promise<boolean> {
  // With `directMuted` false, the name 'muted' leads to the change `{ muted: true }`.
  const value = !chat.store.getState()[directState[name]];
  await updateChatSetting(chat, { [name]: value });
  return value;
}

/** Resolves to how it is now. Rejects with the server's sentence. */
async function toggleGroupPreference(
  { conversationId, store }: ChatSession,
  name: 'muted' | 'archived',
): Promise<boolean> {
  const value = !store.getState().groupPreferences[name];
  await setGroupPersonalPreferences(conversationId, { [name]: value });
  // Read again after the wait: if the chat was archived while the mute was under way, the older
  // copy would undo that in the store.
  const { groupPreferences } = store.getState();
  store.setState({ groupPreferences: { ...groupPreferences, [name]: value } });
  return value;
}

export async function handleMuteChat(chat: ChatSession): Promise<void> {
  const isMuted = chat.isGroup
    ? await toggleGroupPreference(chat, 'muted')
    : await toggleDirect(chat, 'muted');
  // Reached only after the change has succeeded; a rejection goes to the caller without a notice.
  tellBriefly(isMuted ? 'Notifications are off for this chat.' : 'Notifications are on again.');
}

export async function handleArchiveChat(chat: ChatSession): Promise<void> {
  const isArchived = chat.isGroup
    ? await toggleGroupPreference(chat, 'archived')
    : await toggleDirect(chat, 'archived');
  tellBriefly(isArchived ? 'Archived.' : 'Back in your list of chats.');
}

export async function handleDisappearingMessages(chat: ChatSession): Promise<void> {
  await updateChatSetting(chat, { disappearing_messages: '24h' });
  // Waits for the setting: if storing it is refused, no message is emptied.
  await cleanupExpiredMessages(chat);
}

/** The server keeps it for a direct chat, the phone for a group. */
export function selectChatAccent(chat: ChatSession, theme: ChatAccentId): Promise<void> {
  chat.store.setState({ chatAccentId: theme });
  const storing = chat.isGroup
    ? groupAccentKey.of(chat.me, chat.conversationId).set(theme)
    : updateChatSetting(chat, { theme });
  // Already applied; at worst it is lost when the chat closes.
  return storing.catch(() => {});
}
