/*
 * Records the microphone with MediaRecorder while an analyser measures the same stream. The sound
 * is put together in onstop, whether stop was called or the microphone went away, and stop returns
 * the promise that this settles.
 */
import type { RecordedSound, VoiceRecorder } from './voiceRecorder.types';

/** Not all browsers support the first one. */
const formats = ['audio/mp4', 'audio/webm'];
const silence = -160;

const openMicrophone = () => navigator.mediaDevices.getUserMedia({ audio: true });

const close = (stream: MediaStream) => {
  for (const track of stream.getTracks()) track.stop();
};

/** Returns how loud a microphone is now, in decibels. */
function meterOf(context: AudioContext, stream: MediaStream): () => number {
  const analyser = context.createAnalyser();
  context.createMediaStreamSource(stream).connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  return () => {
    analyser.getFloatTimeDomainData(samples);
    // The mean of the squares: samples of 0.1 throughout give 0.01, thus -20 decibels. Zero is
    // caught below, as its logarithm is minus infinity.
    const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length;
    return power ? 10 * Math.log10(power) : silence;
  };
}

export const voiceRecorder: VoiceRecorder = {
  async requestPermission() {
    try {
      // Opened only to make the browser ask, and closed at once.
      close(await openMicrophone());
      return true;
    } catch {
      return false;
    }
  },
  async start() {
    const stream = await openMicrophone();
    try {
      // Undefined if neither is supported, which leaves the format to the browser.
      const mimeType = formats.find((format) => MediaRecorder.isTypeSupported(format));
      const recorder = new MediaRecorder(stream, { mimeType });
      const context = new AudioContext();
      const parts: Blob[] = [];
      const ending = new Promise<RecordedSound | null>((resolve) => {
        recorder.ondataavailable = ({ data }) => parts.push(data);
        // Also runs when the microphone is taken away.
        recorder.onstop = () => {
          close(stream);
          void context.close();
          const sound = new Blob(parts, { type: mimeType });
          resolve(sound.size ? { uri: URL.createObjectURL(sound), mimeType: sound.type } : null);
        };
      });
      // Without an interval, the data come when the recording stops, just before onstop.
      recorder.start();
      return {
        decibels: meterOf(context, stream),
        stop() {
          // If it has ended by itself, the promise already holds the result.
          if (recorder.state !== 'inactive') recorder.stop();
          return ending;
        },
      };
    } catch (error) {
      close(stream);
      throw error;
    }
  },
};
