/*
 * Speaks instructions and picks a still picture from a recording, with the browser's own means.
 * The picture is found by seeking to fixed moments in turn, scoring each frame and keeping the
 * sharpest as a JPEG. The caller gets an address for it, or null if there is none.
 */
import type { FaceChallenge } from './challenge.types';

/** In milliseconds. Browsers without voices report nothing, not even an error. */
const silenceLimit = 1500;

const speak = (text: string): Promise<boolean> =>
  new Promise((resolve) => {
    if (!('speechSynthesis' in window)) return resolve(false);
    const words = new SpeechSynthesisUtterance(text);
    words.lang = 'en';
    words.onstart = () => resolve(true);
    words.onerror = () => resolve(false);
    // The first answer counts: once speech has started or failed, this late false changes nothing.
    setTimeout(() => resolve(false), silenceLimit);
    // Drops what is still being spoken or queued, or the new words would wait behind it.
    speechSynthesis.cancel();
    speechSynthesis.speak(words);
  });

/** In seconds, when the person looks straight at the camera. */
const moments = [0.8, 1.3, 1.8, 2.3, 2.8];

const seek = (video: HTMLVideoElement, time: number) =>
  new Promise<void>((resolve, reject) => {
    video.onseeked = () => resolve();
    video.onerror = () => reject(new Error('The recording can’t be read.'));
    video.currentTime = time;
  });

/** How much neighbouring pixels differ, which is little in blurred pictures. */
function sharpness({ data, width }: ImageData): number {
  let sum = 0;
  // A pixel takes four bytes, so 16 looks at every fourth one. Its green is compared with the
  // pixel to the right (at + 5) and the one below (a row is 4 * width bytes), which is why the
  // loop ends before the last row.
  for (let at = 0; at + 4 * width < data.length; at += 16) {
    const green = data[at + 1] ?? 0;
    sum +=
      Math.abs(green - (data[at + 5] ?? 0)) + Math.abs(green - (data[at + 1 + 4 * width] ?? 0));
  }
  return sum;
}

async function extractComparisonFrame(address: string): Promise<string | null> {
  const video = document.createElement('video');
  video.muted = true;
  video.preload = 'auto';
  video.src = address;
  const canvas = document.createElement('canvas');
  const drawing = canvas.getContext('2d', { willReadFrequently: true });
  let best: { sharpness: number; picture: Blob } | undefined;
  for (const moment of moments) {
    await seek(video, moment);
    // The width is zero if the file has no picture to draw.
    if (!drawing || !video.videoWidth) return null;
    canvas.width = video.videoWidth;
    canvas.height = video.videoHeight;
    drawing.drawImage(video, 0, 0);
    const found = sharpness(drawing.getImageData(0, 0, canvas.width, canvas.height));
    // On a tie the earlier moment stays, and no JPEG is made for a frame that can't win.
    if (best && found <= best.sharpness) continue;
    const picture = await new Promise<Blob | null>((resolve) =>
      canvas.toBlob(resolve, 'image/jpeg', 0.92),
    );
    if (picture) best = { sharpness: found, picture };
  }
  return best ? URL.createObjectURL(best.picture) : null;
}

/** Uses the browser's speech, and checks the recording with a canvas. */
export const faceChallenge: FaceChallenge = {
  speak,
  stopSpeaking: async () => window.speechSynthesis?.cancel(),
  extractComparisonFrame,
};
