/*
 * Records a voice note and sends it, with the running recording kept in the chat's store as
 * `voiceRecording`. `startVoiceNote` puts it there, `follow` samples its length and loudness into
 * a separate meter store, and `cancelVoiceNote` or `stopVoiceNote` ends it. A note that
 * `sendMedia` doesn't take stays in the store, where it can be sent again or cancelled. The typing
 * activity is set to recording at the start and back to 0 when the recording ends.
 */
import { createStore } from 'zustand/vanilla';

import { alertPermissionNeeded, brovikAlertAlert } from '@/base/alerts/alertBus';
import { PlainFailure } from '@/base/failure';
import { voiceRecorder } from '@/platform/sound/voiceRecorder';
import { reasonOf } from '@/server/requestErrors';
import { type HeldRecording, recordSound } from '@/store/recordSound';
import type { ChatSession, RecordingMeter, VoiceRecording } from '../chat.types';
import { publishTypingActivity } from '../composer/typing';
import { sendMedia } from '../sending/sendMedia';
import { mayParticipate, participationLockText } from '../status';
import { invalidateMediaPlayback } from './playback';

/** In milliseconds. */
const minDuration = 650;
const sampleInterval = 110;
/**
 * At one sample every 110 ms, 24 levels cover the last 2.64 seconds.
 */
const levelCount = 24;
/**
 * The floor for the meter: -30 decibels give 0.5, but -57 would give 0.05 and is raised to 0.1.
 */
const quietestLevel = 0.1;

/** 60 decibels below the loudest counts as silence. */
const levelOf = (decibels: number) => Math.min(Math.max((decibels + 60) / 60, quietestLevel), 1);

function follow(chat: ChatSession, sound: HeldRecording): VoiceRecording {
  const meter = createStore<RecordingMeter>(() => ({
    elapsed: 0,
    levels: new Array(levelCount).fill(0.12),
    ending: '',
  }));
  const timer = setInterval(() => {
    // The sound ended without the person stopping it. The timer clears itself, but
    // `voiceRecording` stays in the store, so the note can still be sent or cancelled.
    if (sound.hasEnded()) {
      clearInterval(timer);
      meter.setState({ elapsed: sound.length(), ending: 'Ended by your call' });
      publishTypingActivity(chat, 0);
      return;
    }
    const { levels } = meter.getState();
    // The oldest level leaves as the newest joins, so the length stays at 24. The array is a new
    // one each time; the old state is not changed in place.
    meter.setState({
      elapsed: sound.length(),
      levels: [...levels.slice(1), levelOf(sound.decibels())],
    });
  }, sampleInterval);
  return { meter, sound, stopMeter: () => clearInterval(timer) };
}

const failed = (error: unknown, usual: string) =>
  brovikAlertAlert('Recording failed', reasonOf(error) || usual);

export async function startVoiceNote(chat: ChatSession): Promise<void> {
  const state = chat.store.getState();
  if (!mayParticipate(chat, state)) {
    brovikAlertAlert('Group unavailable', participationLockText(chat, state));
    return;
  }
  try {
    if (!(await voiceRecorder.requestPermission())) {
      alertPermissionNeeded('Microphone permission needed');
      return;
    }
    // Comes after the permission, so a refusal doesn't interrupt what plays, and before the
    // recording, so the playback isn't heard in it.
    invalidateMediaPlayback();
    const sound = await recordSound();
    // The chat was closed meanwhile, or the button was pressed twice.
    if (!chat.isOpen() || chat.store.getState().voiceRecording) {
      // This sound never reached the store, so no later cancel or stop could find it. It must be
      // ended here.
      await sound.stop();
      return;
    }
    chat.store.setState({ voiceRecording: follow(chat, sound) });
    publishTypingActivity(chat, { type: 'recording', at: Date.now() });
  } catch (error) {
    failed(error, 'Could not start voice note');
  }
}

/**
 * Clears only the meter's timer and the store. Ending the sound is left to the callers.
 */
function dropRecording({ store }: ChatSession, { stopMeter }: VoiceRecording): void {
  stopMeter();
  store.setState({ voiceRecording: null });
}

/**
 * A failed stop becomes null, which `stopVoiceNote` treats as a missing file and `cancelVoiceNote`
 * ignores.
 */
const stopSound = ({ sound }: VoiceRecording) =>
  sound.stop().catch((error) => {
    console.warn('[ChatMedia] recording could not be stopped', error);
    return null;
  });

/** Throws the recording away. */
export function cancelVoiceNote(chat: ChatSession): void {
  const { voiceRecording } = chat.store.getState();
  if (!voiceRecording) return;
  // Leaves the store before the sound has stopped, so a second cancel finds nothing to do.
  dropRecording(chat, voiceRecording);
  publishTypingActivity(chat, 0);
  void stopSound(voiceRecording);
}

/** Ends the recording and sends it. It stays until it may be sent. */
export async function stopVoiceNote(chat: ChatSession): Promise<void> {
  const { voiceRecording } = chat.store.getState();
  if (!voiceRecording) return;
  const { sound, meter, stopMeter } = voiceRecording;
  const failure = 'Could not send voice note';
  await chat.tasks.run({ key: 'voice note', failure, alertTitle: 'Recording failed' }, async () => {
    stopMeter();
    publishTypingActivity(chat, 0);
    const file = await stopSound(voiceRecording);
    const duration = sound.length();
    // 649 ms is too short, 650 ms is sent. Both cases drop the recording, but a missing file is
    // thrown as a failure of the task, while a short note just gets its own alert.
    if (!file || duration < minDuration) {
      dropRecording(chat, voiceRecording);
      if (!file) throw new PlainFailure('No audio file was created');
      return brovikAlertAlert('Audio note too short', 'Record for a little longer before sending.');
    }
    const { uri, mimeType } = file;
    const extension = mimeType.includes('webm') ? 'webm' : 'm4a';
    const name = `voice-${Date.now()}.${extension}`;
    const isTaken = await sendMedia(chat, { uri, name, mimeType, duration }, 'audio');
    if (isTaken) dropRecording(chat, voiceRecording);
    else meter.setState({ elapsed: duration, ending: 'Not sent yet' });
  });
}
