import type { Page } from 'playwright-core';

declare global {
  interface Window {
    /** Every microphone and camera that the page has opened. */
    openedTracks: MediaStreamTrack[];
    connections: RTCPeerConnection[];
  }
}

/** Notes the page's media connections. This and `watchDevices` take effect when it loads again. */
export const watchConnections = (phone: Page) =>
  phone.addInitScript(() => {
    window.connections = [];
    window.RTCPeerConnection = class extends RTCPeerConnection {
      constructor(settings?: RTCConfiguration) {
        super(settings);
        window.connections.push(this);
      }
    };
  });

export async function watchDevices(phone: Page): Promise<void> {
  await watchConnections(phone);
  await phone.addInitScript(() => {
    window.openedTracks = [];
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (wish) => {
      // Noise suppression would remove the beeps of the browser's fake microphone.
      const audio = wish?.audio && { noiseSuppression: false, echoCancellation: false };
      const stream = await open({ ...wish, audio });
      window.openedTracks.push(...stream.getTracks());
      return stream;
    };
  });
}

/** Waits until the phone plays a new sound from somebody else. Returns the time. */
export async function hears(phone: Page): Promise<number> {
  let earlier = Number.POSITIVE_INFINITY;
  // `waitForFunction` would take the promise itself for a success.
  for (let attempt = 0; attempt < 1000; attempt++) {
    const { energy, time } = await phone.evaluate(async () => {
      const open = window.connections.filter(({ connectionState }) => connectionState !== 'closed');
      const reports = await Promise.all(open.map((connection) => connection.getStats()));
      const sounds = reports
        .flatMap((report) => [...report.values()])
        .filter(({ type, kind }) => type === 'inbound-rtp' && kind === 'audio')
        .map(({ totalAudioEnergy }) => totalAudioEnergy ?? 0);
      return {
        energy: sounds.reduce((sum, sound) => sum + sound, 0),
        time: performance.timeOrigin + performance.now(),
      };
    });
    if (energy > earlier) return time;
    earlier = energy;
    await phone.waitForTimeout(10);
  }
  throw new Error('The phone stays silent.');
}

/** Waits until this many videos are playing on the phone's screen. */
export const sees = (phone: Page, count: number) =>
  phone.waitForFunction(
    (wanted) =>
      [...document.querySelectorAll('video')].filter(
        ({ videoWidth, currentTime }) => videoWidth > 0 && currentTime > 0,
      ).length === wanted,
    count,
  );

/** Waits until the phone has closed its microphone and camera. */
export const isSilent = (phone: Page) =>
  phone.waitForFunction(() =>
    window.openedTracks.every(({ readyState }) => readyState === 'ended'),
  );
