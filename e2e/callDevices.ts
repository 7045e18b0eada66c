import type { Page } from 'playwright-core';

declare global {
  interface Window {
    /** Every microphone and camera that the page has opened. */
    openedTracks: MediaStreamTrack[];
    connections: RTCPeerConnection[];
  }
}

/** Remembers what the app opens for calls. It has to run before the app does. */
export const watchDevices = (phone: Page) =>
  phone.addInitScript(() => {
    window.openedTracks = [];
    window.connections = [];
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (wish) => {
      // The browser's fake microphone beeps, which noise suppression would take away.
      const audio = wish?.audio && { noiseSuppression: false, echoCancellation: false };
      const stream = await open({ ...wish, audio });
      window.openedTracks.push(...stream.getTracks());
      return stream;
    };
    window.RTCPeerConnection = class extends RTCPeerConnection {
      constructor(settings?: RTCConfiguration) {
        super(settings);
        window.connections.push(this);
      }
    };
  });

/** Waits until a sound from somebody else has come out of the phone. */
export const hears = (phone: Page) =>
  phone.waitForFunction(async () => {
    const reports = await Promise.all(window.connections.map((one) => one.getStats()));
    return reports.some((report) =>
      [...report.values()].some(
        ({ type, kind, totalAudioEnergy }) =>
          type === 'inbound-rtp' && kind === 'audio' && totalAudioEnergy > 0,
      ),
    );
  });

/** Waits until so many pictures move on the phone's screen. */
export const sees = (phone: Page, count: number) =>
  phone.waitForFunction(
    (wanted) =>
      [...document.querySelectorAll('video')].filter(
        ({ videoWidth, currentTime }) => videoWidth > 0 && currentTime > 0,
      ).length === wanted,
    count,
  );

/** Waits until no microphone and no camera of the phone is open. */
export const isSilent = (phone: Page) =>
  phone.waitForFunction(() =>
    window.openedTracks.every(({ readyState }) => readyState === 'ended'),
  );
