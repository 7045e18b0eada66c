/*
 * Plays sounds and videos through an HTML video element that is created here but not attached to
 * the page. Opening first waits for the metadata and a usable duration, and only then adds the
 * status listeners, so the seeks that measure the length are not reported. After that the element
 * holds all the state, and the listed media events each build a full status from it.
 */
import type { MediaPlayer, OpenPlayer } from './player.types';

/** Also has the element that plays, for the view. */
export interface WebPlayer extends MediaPlayer {
  element: HTMLVideoElement;
}

/** Browsers play sounds with the same element. */
export const openPlayer: OpenPlayer = async (address, onStatus) => {
  const element = document.createElement('video');
  element.playsInline = true;
  element.src = address;
  try {
    await happening(element, 'loadedmetadata');
    await findDuration(element);
  } catch (error) {
    close(element);
    throw error;
  }

  const report = () => {
    // Elements count in seconds and the status in milliseconds: a currentTime of 1.5 becomes a
    // position of 1500. A duration of NaN or Infinity becomes 0.
    const { paused, ended, readyState, currentTime, duration, error } = element;
    onStatus({
      isPlaying: !paused && !ended,
      isBuffering: !paused && readyState < HTMLMediaElement.HAVE_FUTURE_DATA && !ended,
      position: currentTime * 1000,
      duration: Number.isFinite(duration) ? duration * 1000 : 0,
      hasEnded: ended,
      error: error?.message,
    });
  };
  const events = ['play', 'pause', 'playing', 'waiting', 'timeupdate', 'seeked', 'ended', 'error'];
  for (const event of events) element.addEventListener(event, report);
  // The metadata event has already passed, so this gives the caller a first status before the
  // promise resolves.
  report();

  const player: WebPlayer = {
    element,
    play: () => element.play(),
    pause: () => element.pause(),
    seek(position) {
      element.currentTime = position / 1000;
    },
    setRate(rate) {
      element.playbackRate = rate;
    },
    setMuted(isMuted) {
      element.muted = isMuted;
    },
    setRepeating(isRepeating) {
      element.loop = isRepeating;
    },
    close() {
      // The listeners go first, because pausing and unloading fire events that would otherwise
      // still be reported.
      for (const event of events) element.removeEventListener(event, report);
      close(element);
    },
  };
  return player;
};

const happening = (element: HTMLVideoElement, event: string) =>
  new Promise<void>((resolve, reject) => {
    element.addEventListener(event, () => resolve(), { once: true });
    // Assigning the property replaces the handler of an earlier wait. Once a wait has settled, a
    // later error no longer affects it.
    element.onerror = () => reject(new Error('The file can’t be played.'));
  });

/** What browsers record doesn't say how long it is. They find out when they look for its end. */
async function findDuration(element: HTMLVideoElement): Promise<void> {
  if (element.duration !== Infinity) return;
  // The wait starts before the seek, so that the event can't be missed.
  const found = happening(element, 'durationchange');
  element.currentTime = Number.MAX_SAFE_INTEGER;
  await found;
  const returned = happening(element, 'seeked');
  element.currentTime = 0;
  await returned;
}

/** Ends the download, too. */
function close(element: HTMLVideoElement): void {
  element.onerror = null;
  element.pause();
  element.removeAttribute('src');
  // Removing the attribute alone doesn't unload the media; load() makes the element drop it.
  element.load();
}
