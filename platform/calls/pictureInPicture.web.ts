/*
 * Plays the call's video in an invisible element that the browser can lift into its floating
 * window. The latest track and the open element are shared: setCall swaps the track in an open
 * window, and open needs a track that setCall has brought before. Whether the window is left,
 * opening fails or the video ends, close clears up.
 */
import type { Track } from 'livekit-client';

import type { PictureInPicture } from './pictureInPicture.types';

let video: Track | null = null;
/** Shows the video in the window. */
let opened: HTMLVideoElement | null = null;

function createElement(): HTMLVideoElement {
  const element = document.createElement('video');
  element.muted = true;
  // The media client sends less for videos that are small or out of sight.
  element.style.cssText =
    'position: fixed; top: 0; width: 480px; height: 360px; opacity: 0; pointer-events: none';
  element.addEventListener('leavepictureinpicture', () => close(element));
  document.body.append(element);
  return element;
}

function close(element: HTMLVideoElement): void {
  // Leaving the window fires the event that calls close again. The second run finds nothing left
  // to undo.
  if (document.pictureInPictureElement === element) void document.exitPictureInPicture();
  element.remove();
  video?.detach(element);
  if (opened === element) opened = null;
}

export const pictureInPicture: PictureInPicture = {
  holdsApp: false,
  setCall(call) {
    const before = video;
    video = call?.video as unknown as Track | null;
    if (!opened || before === video) return;
    before?.detach(opened);
    if (video) video.attach(opened);
    else close(opened);
  },
  async open() {
    if (!video || opened || !document.pictureInPictureEnabled) return false;
    const element = createElement();
    // Set before the first wait, so that a second call meanwhile returns false.
    opened = element;
    try {
      video.attach(element);
      await element.play();
      await element.requestPictureInPicture();
      return true;
    } catch (error) {
      close(element);
      throw error;
    }
  },
  isAppInside: async () => false,
  onChange: () => () => {},
};
