/*
 * Plays the sounds of a chat, one after the other. Sent and received messages ask the preferences
 * first, while a preview plays even if sounds are off. All of them end in `play`, which remembers
 * the running sound in `current`.
 */
import { startSound } from '@/platform/sound/sounds';
import type { PlayingSound } from '@/platform/sound/sounds.types';
import { useAppStore } from '@/store/appStore';
import {
  CHAT_RECEIVE_SOUNDS,
  CHAT_SEND_SOUNDS,
  type ChatSound,
  findSound,
  getChatSoundPreferences,
} from './soundPreferences';

const volume = 0.32;

let current: PlayingSound | null = null;

function stopCurrent(): void {
  const sound = current;
  // Cleared first, so it is forgotten even if `stop` throws.
  current = null;
  try {
    sound?.stop();
  } catch {
    // It has ended by itself.
  }
}

/** Stops the previous sound. Silent during calls. Never fails. */
async function play(sound: ChatSound): Promise<void> {
  if (useAppStore.getState().callBusy) return;
  stopCurrent();
  try {
    const started = await startSound(sound.source, volume, () => {
      // A late report from an older sound must not clear the newer one.
      if (current === started) current = null;
    });
    current = started;
  } catch (error) {
    console.warn('[ChatSounds] playback failed', error);
  }
}

/**
 * An unknown id plays the first sound of its list.
 */
export const previewChatSound = (kind: 'send' | 'receive', id: string): Promise<void> =>
  play(findSound(kind === 'send' ? CHAT_SEND_SOUNDS : CHAT_RECEIVE_SOUNDS, id));

export async function playSentMessageSound(): Promise<void> {
  const { sentEnabled, sentSoundId } = await getChatSoundPreferences();
  if (sentEnabled) await play(findSound(CHAT_SEND_SOUNDS, sentSoundId));
}

export async function playInChatReceiveSound(): Promise<void> {
  const { receivedEnabled, receivedSoundId } = await getChatSoundPreferences();
  if (receivedEnabled) await play(findSound(CHAT_RECEIVE_SOUNDS, receivedSoundId));
}
