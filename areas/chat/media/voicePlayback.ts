/*
 * Plays voice notes with one held player, and a store tells which note plays or is paused, at what
 * speed and how far it got. `toggle` starts, pauses or resumes; `follow` turns the player's status
 * into progress and closes the player at the end. Pausing runs through the token shared by the
 * app's playback: invalidating it calls the stop function bound in `play`, which pauses the player
 * but keeps it in `held`. A second tap, a call and another playback elsewhere therefore all end in
 * the same pause.
 */
import { createStore } from 'zustand/vanilla';

import type { ChatMessage } from '@/areas/messages/records';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { openPlayer } from '@/platform/media/player';
import type { MediaPlayer, PlayerStatus } from '@/platform/media/player.types';
import { useAppStore } from '@/store/appStore';
import { createPlayableSound } from './mediaSource';
import {
  beginMediaPlayback,
  bindMediaPlayback,
  invalidateMediaPlayback,
  isCurrentMediaPlayback,
  releaseMediaPlayback,
} from './playback';

/**
 * The speed goes from 1 to 1.5 to 2; 2 has no entry, so `changeSpeed` falls back to 1.
 */
const nextSpeed = new Map([
  [1, 1.5],
  [1.5, 2],
]);

interface VoiceState {
  /** The note that plays, or is being opened; "" without one. */
  playingVoiceId: string;
  pausedVoiceId: string;
  voiceSpeed: number;
  /** How much of each note has been played, from 0 to 1. */
  voiceProgress: Readonly<Record<string, number>>;
}

export type VoicePlayback = ReturnType<typeof createVoicePlayback>;

/** Plays a chat's voice notes, one at a time. Rows of the list may come and go meanwhile. */
export function createVoicePlayback() {
  const store = createStore<VoiceState>(() => ({
    playingVoiceId: '',
    pausedVoiceId: '',
    voiceSpeed: 1,
    voiceProgress: {},
  }));
  const { getState: now, setState: set } = store;
  /** The note that can go on where it was paused. */
  let held: { id: string; player: MediaPlayer } | null = null;

  function drop(): void {
    held?.player.close();
    held = null;
    set({ playingVoiceId: '', pausedVoiceId: '' });
  }

  function follow(message: ChatMessage, token: number, status: PlayerStatus): void {
    const { id } = message;
    // Ignores a status from a player that has been replaced or is not held yet.
    if (held?.id !== id) return;
    // The message's own duration helps out while the player reports none. Position 3 of 12 gives
    // 0.25, no duration at all gives 0, and a note that has ended goes back to 0.
    const duration = status.duration || message.duration || 0;
    const share = duration ? Math.min(1, status.position / duration) : 0;
    set({ voiceProgress: { ...now().voiceProgress, [id]: status.hasEnded ? 0 : share } });
    if (!status.hasEnded) return;
    releaseMediaPlayback(token);
    drop();
  }

  async function play(message: ChatMessage): Promise<void> {
    const { id } = message;
    const token = beginMediaPlayback();
    // A paused note skips this block and goes on with the player it already has, at the place
    // where it stopped.
    if (held?.id !== id) {
      drop();
      // Set before the wait, so a second tap while the note is still opening reaches the
      // invalidation in `toggle` and doesn't open it twice.
      set({ playingVoiceId: id });
      const player = await createPlayableSound(message, (address) =>
        openPlayer(address, (status) => follow(message, token, status)),
      );
      // The token went stale or a call began while the sound was opening. The player isn't in
      // `held` yet, so it is closed here, and the id is cleared only if no newer note has replaced
      // it.
      if (!isCurrentMediaPlayback(token) || useAppStore.getState().callBusy) {
        player.close();
        if (now().playingVoiceId === id) set({ playingVoiceId: '' });
        return;
      }
      held = { id, player };
      player.setRate(now().voiceSpeed);
    }
    const { player } = held;
    bindMediaPlayback(token, () => {
      player.pause();
      if (held?.player === player) set({ playingVoiceId: '', pausedVoiceId: id });
    });
    set({ playingVoiceId: id, pausedVoiceId: '' });
    await player.play();
  }

  const stopListening = useAppStore.subscribe(({ callBusy }) => {
    if (callBusy && now().playingVoiceId) invalidateMediaPlayback();
  });

  return {
    store,
    /** Plays a note, pauses it or lets it go on. */
    async toggle(message: ChatMessage): Promise<void> {
      if (useAppStore.getState().callBusy) {
        brovikAlertAlert('Call in progress', 'Audio playback is paused during your call.');
        return;
      }
      if (now().playingVoiceId === message.id) return invalidateMediaPlayback();
      try {
        await play(message);
      } catch (error) {
        console.warn('[ChatMedia] voice note could not be played', error);
        // Another note may have been started before this one failed; its player and state must
        // stay.
        if (now().playingVoiceId === message.id) drop();
        brovikAlertAlert(
          'Audio unavailable',
          'Could not open this voice note. Use the full media player to retry the download.',
        );
      }
    },
    changeSpeed(): void {
      const voiceSpeed = nextSpeed.get(now().voiceSpeed) ?? 1;
      // Changes the held player at once. One opened later takes the speed from the store in
      // `play`.
      held?.player.setRate(voiceSpeed);
      set({ voiceSpeed });
    },
    close(): void {
      stopListening();
      // Without a note playing here, the current token may belong to another playback, which must
      // go on.
      if (now().playingVoiceId) invalidateMediaPlayback();
      drop();
    },
  };
}
