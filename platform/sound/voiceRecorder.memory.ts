import type { VoiceRecorder } from './voiceRecorder.types';

/** Records the same few words in every unit test. */
export const voiceRecorder: VoiceRecorder = {
  requestPermission: async () => true,
  start: async () => ({
    decibels: () => -30,
    stop: async () => ({ uri: 'data:audio/webm,words', mimeType: 'audio/webm' }),
  }),
};
