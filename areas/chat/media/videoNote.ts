/*
 * Takes one video note from the camera to sending, with a store that holds its whole state.
 * `openVideoNote` asks for the permissions at once; a recorder then arrives through `cameraReady`,
 * `record` fills `clip`, and `send` or `retake` goes on from there. A waiting clip blocks new
 * recordings until `retake` drops it. Recording and preview look at `isOpen` again after their
 * waits, because `close` may have come meanwhile. Taking the playback token at the start silences
 * whatever else plays in the app.
 */
import { createStore } from 'zustand/vanilla';

import { PlainFailure } from '@/base/failure';
import { openPlayer } from '@/platform/media/player';
import type { MediaPlayer } from '@/platform/media/player.types';
import { cameraPermission } from '@/platform/media/VideoCamera';
import type { RecordedVideo, VideoRecorder } from '@/platform/media/VideoCamera.types';
import { voiceRecorder } from '@/platform/sound/voiceRecorder';
import { reasonOf } from '@/server/requestErrors';
import { useAppStore } from '@/store/appStore';
import { createTasks } from '@/store/tasks';
import type { ChatSession } from '../chat.types';
import { sendMedia } from '../sending/sendMedia';
import { beginMediaPlayback, bindMediaPlayback, releaseMediaPlayback } from './playback';

/** In milliseconds. */
const maxDuration = 60_000;
const tick = 100;

const refused = 'Camera and microphone permission are required for video notes.';

interface VideoNoteState {
  side: 'front' | 'back';
  /** The camera may be used. */
  isAllowed: boolean;
  /** The camera shows its picture. */
  recorder: VideoRecorder | null;
  isRecording: boolean;
  /** Of the recording, in milliseconds. It stays for the preview. */
  elapsed: number;
  clip: RecordedVideo | null;
  /** Plays the clip again and again. */
  preview: MediaPlayer | null;
  error: string;
}

export type VideoNote = ReturnType<typeof openVideoNote>;

/** Stays for the next note. */
let lastSide: VideoNoteState['side'] = 'front';

async function requestPermissions(): Promise<boolean> {
  // Both questions are asked, one after the other, even if the first is refused, since the array
  // is complete before `every` looks at it.
  const answers = [await cameraPermission.request(), await voiceRecorder.requestPermission()];
  return answers.every(Boolean);
}

/** Records a video note and sends it. What is recorded after `close` is dropped. */
export function openVideoNote(chat: ChatSession) {
  const store = createStore<VideoNoteState>(() => ({
    side: lastSide,
    isAllowed: false,
    recorder: null,
    isRecording: false,
    elapsed: 0,
    clip: null,
    preview: null,
    error: '',
  }));
  const { getState: now, setState: set } = store;
  const tasks = createTasks();
  const token = beginMediaPlayback();
  let isOpen = true;
  let timer: ReturnType<typeof setInterval> | undefined;

  async function prepare(): Promise<void> {
    try {
      const isAllowed = await requestPermissions();
      if (isOpen) set({ isAllowed, error: isAllowed ? '' : refused });
    } catch (error) {
      if (isOpen) set({ error: reasonOf(error) || 'Camera permission could not be prepared.' });
    }
  }

  /** Resolves when the recording has ended: by the person, the time or the camera itself. */
  async function film(recorder: VideoRecorder): Promise<void> {
    // Asked again although `prepare` did so on opening. A refusal is thrown, and `record` shows it
    // as the error.
    if (!(await requestPermissions())) throw new Error(refused);
    if (!isOpen) return;
    const startedAt = Date.now();
    // The cap makes the equality test in the timer reliable: a tick that comes at 60 040 ms reads
    // as exactly 60 000.
    const elapsed = () => Math.min(Date.now() - startedAt, maxDuration);
    timer = setInterval(() => {
      set({ elapsed: elapsed() });
      if (elapsed() === maxDuration) recorder.stop();
    }, tick);
    // The limit is passed in seconds here, so 60 000 becomes 60. It works beside the timer above,
    // which calls `stop` at the same length.
    const clip = await recorder.record({ maxDuration: maxDuration / 1000 });
    if (!isOpen || !clip) return;
    // Measured once more, because the value from the last tick may be about 100 ms old and `send`
    // uses `elapsed` as the note's duration.
    set({ clip, elapsed: elapsed() });
    void showPreview(clip);
  }

  async function showPreview({ uri }: RecordedVideo): Promise<void> {
    // A player that can't be opened becomes null, so the clip stays and can still be sent without
    // a preview.
    const preview = await openPlayer(uri, () => {}).catch((error) => {
      console.warn('[ChatMedia] video note could not be previewed', error);
      return null;
    });
    // While the player was opening, the note may have been closed or the clip dropped. This player
    // is not in the store yet, so `dropClip` can't reach it and it has to be closed here.
    if (!isOpen || now().clip?.uri !== uri) return preview?.close();
    set({ preview });
    preview?.setRepeating(true);
    // During a call the preview is shown but not started.
    if (useAppStore.getState().callBusy) return;
    bindMediaPlayback(token, () => preview?.pause());
    await preview?.play().catch(() => {
      // Some browsers start no sound by themselves. The first frame is there.
    });
  }

  function dropClip(): void {
    // Closes the player while the store still knows it. One that is still being opened is caught
    // by the uri check in `showPreview`.
    now().preview?.close();
    set({ clip: null, preview: null, elapsed: 0, error: '' });
  }

  // Others would hear the call in the note.
  const stopWatching = useAppStore.subscribe(({ callBusy }) => {
    if (!callBusy) return;
    now().preview?.pause();
    // Takes the same path as a stop by the person, so `film` still keeps the clip that the
    // recorder returns.
    if (now().isRecording) now().recorder?.stop();
  });

  void prepare();

  return {
    store,
    /** Sending the note. */
    tasks,
    cameraReady: (recorder: VideoRecorder): void => set({ recorder }),
    cameraFailed: (error: string): void => set({ recorder: null, error }),
    switchCamera(): void {
      // The side is fixed while recording and while a clip waits. After a switch the recorder is
      // null, which blocks `record` until `cameraReady` brings the one for the new side.
      if (now().isRecording || now().clip) return;
      lastSide = now().side === 'front' ? 'back' : 'front';
      set({ side: lastSide, recorder: null });
    },
    async record(): Promise<void> {
      const { recorder, isRecording, clip } = now();
      if (!recorder || isRecording || clip) return;
      if (useAppStore.getState().callBusy) {
        return set({ error: 'You can record again after your call.' });
      }
      // Set before the first wait, so a second press finds `isRecording` true and returns.
      set({ isRecording: true, elapsed: 0, error: '' });
      try {
        await film(recorder);
      } catch (error) {
        if (isOpen) set({ error: reasonOf(error) || 'Could not record this video note.' });
      } finally {
        clearInterval(timer);
        set({ isRecording: false });
      }
    },
    stop: (): void => now().recorder?.stop(),
    retake: dropClip,
    /** True when it is on its way. */
    async send(): Promise<boolean> {
      const { clip, elapsed: duration } = now();
      if (!clip) return false;
      const { uri, mimeType, sizeBytes: size } = clip;
      // A type such as `video/webm;codecs=vp8` gives `webm`; whatever doesn't contain `webm` is
      // named `mp4`.
      const extension = mimeType.includes('webm') ? 'webm' : 'mp4';
      const name = `video-note-${Date.now()}.${extension}`;
      const note = { uri, name, mimeType, size, duration, noteKind: 'video_note' as const };
      const failure = 'Could not send this video note.';
      return tasks.run({ failure, onFailure: (error) => set({ error }) }, async () => {
        set({ error: '' });
        // A false result is turned into an error, so it counts as a failure of the task just as a
        // thrown one does.
        if (!(await sendMedia(chat, note, 'video'))) throw new PlainFailure(failure);
      });
    },
    close(): void {
      // Has to come first: stopping the recorder below lets `film` go on, and it must find the
      // note closed to drop the clip.
      isOpen = false;
      stopWatching();
      clearInterval(timer);
      if (now().isRecording) now().recorder?.stop();
      dropClip();
      releaseMediaPlayback(token);
    },
  };
}
