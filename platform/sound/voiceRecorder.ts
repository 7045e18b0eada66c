/*
 * Records speech with expo-audio and reports its loudness meanwhile. Each start creates a recorder
 * of its own, which is released after stop or after a failed start.
 */
import { AudioModule, RecordingPresets, requestRecordingPermissionsAsync } from 'expo-audio';

import type { VoiceRecorder } from './voiceRecorder.types';

const silence = -160;

export const voiceRecorder: VoiceRecorder = {
  requestPermission: async () => (await requestRecordingPermissionsAsync()).granted,
  async start() {
    // Android's own settings are laid over the common ones; those of other platforms are left out.
    const { android, ios: _ios, web: _web, ...common } = RecordingPresets.HIGH_QUALITY;
    // eslint-disable-next-line import/namespace -- It is an object, not a namespace.
    const recorder = new AudioModule.AudioRecorder({
      ...common,
      ...android,
      isMeteringEnabled: true,
    });
    try {
      await recorder.prepareToRecordAsync();
      recorder.record();
    } catch (error) {
      // Otherwise the microphone stays taken, and the next start fails as well.
      recorder.release();
      throw error;
    }
    return {
      // Counts as silence while there is no metering value.
      decibels: () => recorder.getStatus().metering ?? silence,
      async stop() {
        try {
          await recorder.stop();
          return recorder.uri ? { uri: recorder.uri, mimeType: 'audio/m4a' } : null;
        } finally {
          // Runs even if stopping fails, and only after the address has been read.
          recorder.release();
        }
      },
    };
  },
};
