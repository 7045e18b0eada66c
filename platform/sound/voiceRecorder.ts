import { AudioModule, RecordingPresets, requestRecordingPermissionsAsync } from 'expo-audio';

import { setSoundMode } from './audioMode';
import type { VoiceRecorder } from './voiceRecorder.types';

const silence = -160;

const setMode = (allowsRecording: boolean) =>
  setSoundMode({
    allowsRecording,
    playsInSilentMode: true,
    shouldRouteThroughEarpiece: false,
    shouldPlayInBackground: false,
    interruptionMode: 'duckOthers',
  });

export const voiceRecorder: VoiceRecorder = {
  requestPermission: async () => (await requestRecordingPermissionsAsync()).granted,
  async start() {
    const { android, ios: _ios, web: _web, ...common } = RecordingPresets.HIGH_QUALITY;
    // eslint-disable-next-line import/namespace -- It is an object, not a namespace.
    const recorder = new AudioModule.AudioRecorder({
      ...common,
      ...android,
      isMeteringEnabled: true,
    });
    const free = async () => {
      recorder.release();
      await setMode(false).catch((error) => console.warn('[ChatMedia] audio mode', error));
    };
    try {
      await setMode(true);
      await recorder.prepareToRecordAsync();
      recorder.record();
    } catch (error) {
      // Otherwise the microphone stays taken, and the next start fails as well.
      await free();
      throw error;
    }
    return {
      decibels: () => recorder.getStatus().metering ?? silence,
      async stop() {
        try {
          await recorder.stop();
          return recorder.uri ? { uri: recorder.uri, mimeType: 'audio/m4a' } : null;
        } finally {
          await free();
        }
      },
    };
  },
};
