import { fieldsOf } from '@/base/fields';
import { CHAT_SOUND_PREFS_KEY, type ChatSoundPreferences } from '../storedKeys';

export interface ChatSound {
  id: string;
  label: string;
  /** The path of its file in the project. */
  source: string;
}

const labels = [
  ...['Kim', 'Flip', 'Seem', 'Tang', 'Lilt', 'Halo', 'Pling', 'Dew', 'Nova', 'Echo'],
  ...['Glint', 'Peal', 'Mist', 'Luma', 'Tink', 'Ripple', 'Bloom', 'Muse', 'Vela', 'Chime'],
];

const soundsOf = (kind: string): readonly ChatSound[] =>
  labels.map((label, index) => {
    const id = `${kind}-${String(index + 1).padStart(2, '0')}`;
    return { id, label, source: `assets/chat-sounds/${id}.wav` };
  });

export const CHAT_SEND_SOUNDS = soundsOf('send');
export const CHAT_RECEIVE_SOUNDS = soundsOf('receive');

export const DEFAULT_CHAT_SOUND_PREFERENCES: Readonly<ChatSoundPreferences> = {
  sentEnabled: true,
  sentSoundId: 'send-01',
  receivedEnabled: true,
  receivedSoundId: 'receive-01',
};

/** The sound of that id, or the list's first. */
export const findSound = (sounds: readonly ChatSound[], id: unknown): ChatSound =>
  sounds.find((sound) => sound.id === id) ?? (sounds[0] as ChatSound);

let known: ChatSoundPreferences | null = null;

function preferencesOf(stored: unknown): ChatSoundPreferences {
  const fields = fieldsOf(stored);
  return {
    sentEnabled: fields.sentEnabled !== false,
    sentSoundId: findSound(CHAT_SEND_SOUNDS, fields.sentSoundId).id,
    receivedEnabled: fields.receivedEnabled !== false,
    receivedSoundId: findSound(CHAT_RECEIVE_SOUNDS, fields.receivedSoundId).id,
  };
}

/** Cached; `looksAgain` reads the phone's storage again. */
export async function getChatSoundPreferences(looksAgain = false): Promise<ChatSoundPreferences> {
  if (known && !looksAgain) return known;
  // Unreadable preferences count as the defaults.
  known = preferencesOf(await CHAT_SOUND_PREFS_KEY.get().catch(() => null));
  return known;
}

/** Takes effect even when saving fails. */
export async function saveChatSoundPreferences(
  patch: Partial<ChatSoundPreferences>,
): Promise<ChatSoundPreferences> {
  await getChatSoundPreferences();
  // Another choice may have been made meanwhile.
  const changed = preferencesOf({ ...known, ...patch });
  known = changed;
  await CHAT_SOUND_PREFS_KEY.set(changed);
  return changed;
}
