import { createStore } from 'zustand/vanilla';

import type { ChatMessage } from '@/areas/messages/records';
import { failureOf } from '@/base/failure';
import { isInForeground, onAppPhaseChange } from '@/platform/app/appState';
import { fileHandOver } from '@/platform/media/fileHandOver';
import { openPlayer } from '@/platform/media/player';
import type { MediaPlayer, PlayerStatus } from '@/platform/media/player.types';
import { useAppStore } from '@/store/appStore';
import { createTasks } from '@/store/tasks';
import { getAttachmentDescriptor, mediaTypeOf } from '../media/attachment';
import { MediaGone, prepareMediaUri } from '../media/mediaSource';
import {
  beginMediaPlayback,
  bindMediaPlayback,
  invalidateMediaPlayback,
  releaseMediaPlayback,
} from '../media/playback';

const unopened =
  'This media could not be opened. Retry the download, or ask the sender to resend it.';

const skipTime = 10_000;
const nextRate = new Map([
  [1, 1.5],
  [1.5, 2],
  [2, 0.75],
]);

export interface ViewerState {
  item: ChatMessage;
  /** Counts the attempts to open an item. What an earlier one still reports is ignored. */
  attempt: number;
  /** Where the item can be had; null until that is known. */
  address: string | null;
  /** For sounds and videos. */
  player: MediaPlayer | null;
  status: PlayerStatus | null;
  /** The picture is on the screen. */
  isDrawn: boolean;
  /** Why the item can't be shown; "" if it can. */
  error: string;
  /** The server has it no more: another download would find nothing. */
  isGone: boolean;
  rate: number;
  isMuted: boolean;
  isRepeating: boolean;
  /** Shows the whole picture, instead of filling the screen. */
  fits: boolean;
  notice: string;
}

export const isPreparing = ({ player, isDrawn, error }: ViewerState): boolean =>
  !player && !isDrawn && !error;

/** How much of a sound or video has been played, from 0 to 1. */
export const progressOf = (status: PlayerStatus | null): number =>
  status?.duration ? Math.min(1, status.position / status.duration) : 0;

export type Viewer = ReturnType<typeof openViewer>;

/** Shows one photo, video or sound of a chat at a time. Close it with its screen. */
export function openViewer(first: ChatMessage, items: readonly ChatMessage[]) {
  const store = createStore<ViewerState>(() => ({
    item: first,
    attempt: 0,
    address: null,
    player: null,
    status: null,
    isDrawn: false,
    error: '',
    isGone: false,
    rate: 1,
    isMuted: false,
    isRepeating: false,
    fits: true,
    notice: '',
  }));
  const { getState: now, setState: set } = store;
  const tasks = createTasks();
  /** Of the playback; 0 while nothing plays. */
  let token = 0;
  /** After one failure, the item is downloaded again without asking. */
  let hasRetried = false;

  function release(): void {
    releaseMediaPlayback(token);
    token = 0;
  }

  function pause(): void {
    now().player?.pause();
    release();
  }

  async function open(item: ChatMessage, isFresh = false): Promise<void> {
    const attempt = now().attempt + 1;
    const isCurrent = () => now().attempt === attempt;
    closePlayer();
    invalidateMediaPlayback();
    set({ item, attempt, address: null, status: null, rate: 1 });
    set({ isDrawn: false, error: '', isGone: false, notice: '' });
    let address: string;
    try {
      address = await prepareMediaUri(item, { forceDownload: isFresh });
    } catch (error) {
      const { message } = failureOf(error, unopened);
      if (isCurrent()) set({ error: message, isGone: error instanceof MediaGone });
      return;
    }
    if (!isCurrent()) return;
    set({ address });
    if (mediaTypeOf(item) === 'image') return;
    try {
      const player = await openPlayer(address, (status) => {
        if (!isCurrent()) return;
        set({ status });
        if (status.hasEnded) release();
        if (status.error) fail(attempt);
      });
      if (!isCurrent()) return player.close();
      player.setMuted(now().isMuted);
      player.setRepeating(now().isRepeating);
      set({ player });
    } catch {
      fail(attempt);
    }
  }

  /** The first time, the item is downloaded again. */
  function fail(attempt: number): void {
    if (attempt !== now().attempt || now().error) return;
    if (!hasRetried) return retry();
    closePlayer();
    set({ error: unopened });
  }

  function retry(): void {
    hasRetried = true;
    void open(now().item, true);
  }

  function closePlayer(): void {
    release();
    now().player?.close();
    set({ player: null });
  }

  const position = () => items.findIndex(({ id }) => id === now().item.id);
  const stops = [
    onAppPhaseChange(() => {
      if (!isInForeground()) pause();
    }),
    useAppStore.subscribe(({ callBusy }) => {
      if (callBusy) pause();
    }),
  ];
  void open(first);

  return {
    store,
    /** Saving the item. */
    tasks,
    /** How many items there are, and the index of this one; -1 for one that isn't among them. */
    place: () => ({ index: position(), count: items.length }),
    /** Goes to the next item, or with -1 to the one before. */
    step(by: 1 | -1): void {
      const index = position();
      const item = index < 0 ? undefined : items[index + by];
      if (!item) return;
      hasRetried = false;
      void open(item);
    },
    pictureReady: (): void => set({ isDrawn: true }),
    fail,
    retry,

    async play(): Promise<void> {
      const { player, status, attempt } = now();
      if (useAppStore.getState().callBusy) {
        return set({ notice: 'Playback is paused during your call.' });
      }
      if (!player) return;
      if (status?.isPlaying) return pause();
      token = beginMediaPlayback();
      bindMediaPlayback(token, () => player.pause());
      try {
        if (status?.hasEnded) player.seek(0);
        await player.play();
      } catch {
        fail(attempt);
      }
    },
    /** To a share of the whole, from 0 to 1. */
    seek(share: number): void {
      const { player, status } = now();
      player?.seek(share * (status?.duration ?? 0));
    },
    /** Ten seconds on, or with -1 back. */
    skip(by: 1 | -1): void {
      const { player, status } = now();
      const { position: at = 0, duration = 0 } = status ?? {};
      player?.seek(Math.min(Math.max(0, at + by * skipTime), duration));
    },
    changeRate(): void {
      const rate = nextRate.get(now().rate) ?? 1;
      try {
        now().player?.setRate(rate);
        set({ rate });
      } catch {
        set({ notice: 'This playback speed is unavailable.' });
      }
    },
    toggleMuted(): void {
      const isMuted = !now().isMuted;
      now().player?.setMuted(isMuted);
      set({ isMuted });
    },
    toggleRepeating(): void {
      const isRepeating = !now().isRepeating;
      now().player?.setRepeating(isRepeating);
      set({ isRepeating });
    },
    toggleFit: (): void => set({ fits: !now().fits }),

    async save(): Promise<void> {
      const { item, address } = now();
      if (!address) return;
      const failure = 'Could not save this file. Please try again.';
      const onFailure = () => set({ notice: failure });
      await tasks.run({ failure, onFailure }, async () => {
        set({ notice: '' });
        set({ notice: await saveFileOf(item) });
      });
    },

    close(): void {
      for (const stop of stops) stop();
      closePlayer();
      set({ attempt: -1 });
    },
  };
}

/** Asks the person where to keep the file. Returns what to tell them; "" if they chose nowhere. */
async function saveFileOf(item: ChatMessage): Promise<string> {
  const address = await prepareMediaUri(item, { requireLocalFile: true });
  const fileName = item.mediaName || address.split('/').at(-1) || 'media';
  const name = fileName.replace(/[^\p{L}\p{N}._-]/gu, '_');
  const { mime } = getAttachmentDescriptor(item);
  const isSaved = await fileHandOver.save({ address, name, mimeType: mime });
  return isSaved ? 'Saved to your selected folder.' : '';
}
