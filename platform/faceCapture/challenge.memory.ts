/*
 * Answers as a phone on which everything works, and keeps the spoken texts for tests to read.
 */
import type { FaceChallenge } from './challenge.types';

/** Changed by unit tests. */
export const faceChallenge: Required<FaceChallenge> & { spoken: string[] } = {
  spoken: [],
  async speak(text) {
    this.spoken.push(text);
    return true;
  },
  stopSpeaking: async () => {},
  extractComparisonFrame: async (video) => `${video}.jpg`,
};
