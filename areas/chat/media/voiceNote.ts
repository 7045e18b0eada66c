import { createStore } from 'zustand/vanilla';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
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
const levelCount = 24;
const quietestLevel = 0.1;

/** 60 decibels below the loudest counts as silence. */
const levelOf = (decibels: number) => Math.min(Math.max((decibels + 60) / 60, quietestLevel), 1);

function follow(chat: ChatSession, sound: HeldRecording): VoiceRecording {
  const meter = createStore<RecordingMeter>(() => ({
    elapsed: 0,
    levels: new Array(levelCount).fill(0.12),
    isOver: false,
  }));
  const timer = setInterval(() => {
    if (sound.hasEnded()) {
      clearInterval(timer);
      meter.setState({ elapsed: sound.length(), isOver: true });
      publishTypingActivity(chat, 0);
      return;
    }
    const { levels } = meter.getState();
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
      brovikAlertAlert('Microphone permission needed', '');
      return;
    }
    invalidateMediaPlayback();
    const sound = await recordSound();
    // The chat was closed meanwhile, or the button was pressed twice.
    if (!chat.isOpen() || chat.store.getState().voiceRecording) {
      await sound.stop();
      return;
    }
    chat.store.setState({ voiceRecording: follow(chat, sound) });
    publishTypingActivity(chat, { type: 'recording', at: Date.now() });
  } catch (error) {
    failed(error, 'Could not start voice note');
  }
}

function endRecording(chat: ChatSession): VoiceRecording | null {
  const { voiceRecording } = chat.store.getState();
  if (!voiceRecording) return null;
  voiceRecording.stopMeter();
  chat.store.setState({ voiceRecording: null });
  publishTypingActivity(chat, 0);
  return voiceRecording;
}

/** Drops the recording. */
export function cancelVoiceNote(chat: ChatSession): void {
  endRecording(chat)
    ?.sound.stop()
    .catch((error) => console.warn('[ChatMedia] recording could not be stopped', error));
}

/** Ends the recording and sends it. */
export async function stopVoiceNote(chat: ChatSession): Promise<void> {
  const recording = endRecording(chat);
  if (!recording) return;
  const { sound } = recording;
  try {
    const file = await sound.stop();
    const duration = sound.length();
    if (!file) return failed('', 'No audio file was created');
    if (duration < minDuration) {
      brovikAlertAlert('Audio note too short', 'Record for a little longer before sending.');
      return;
    }
    const { uri, mimeType } = file;
    const extension = mimeType.includes('webm') ? 'webm' : 'm4a';
    const name = `voice-${Date.now()}.${extension}`;
    await sendMedia(chat, { uri, name, mimeType, duration }, 'audio');
  } catch (error) {
    failed(error, 'Could not send voice note');
  }
}
