import { PlainFailure } from '@/base/failure';
import { voiceRecorder } from '@/platform/sound/voiceRecorder';
import type { RecordedSound, SoundRecording } from '@/platform/sound/voiceRecorder.types';
import { useAppStore } from './appStore';

export interface HeldRecording extends SoundRecording {
  /** In milliseconds. */
  length(): number;
  /** Whether it has stopped. A call stops it, too. */
  hasEnded(): boolean;
}

const silence = -160;

/**
 * Records until somebody stops it. A call ends it, too, as it would be heard in it: what was recorded by then
 * stays until it is asked for.
 */
export async function recordSound(): Promise<HeldRecording> {
  const isInCall = () => useAppStore.getState().callBusy;
  const refusal = 'You can record again after your call.';
  if (isInCall()) throw new PlainFailure(refusal);
  const recording = await voiceRecorder.start();
  const startedAt = Date.now();
  let endedAt = 0;
  let sound: Promise<RecordedSound | null> | undefined;
  const stop = () => {
    if (sound) return sound;
    stopWatching();
    endedAt = Date.now();
    sound = recording.stop();
    return sound;
  };
  const stopWatching = useAppStore.subscribe(({ callBusy }) => {
    // Whoever asks for the sound hears why there is none.
    if (callBusy) stop().catch(() => {});
  });
  if (isInCall()) {
    await stop();
    throw new PlainFailure(refusal);
  }
  return {
    decibels: () => (endedAt ? silence : recording.decibels()),
    length: () => (endedAt || Date.now()) - startedAt,
    hasEnded: () => endedAt > 0,
    stop,
  };
}
