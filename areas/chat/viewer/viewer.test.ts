/*
 * Drives the viewer without a screen: `fetch` is mocked, and the platform's in-memory modules show
 * what became of players and saved files. The tests follow an item through failing, downloading
 * again, playing and closing, and check that reports from earlier attempts have no effect.
 */
import type { ChatMessage } from '@/areas/messages/records';
import { setAppPhase } from '@/platform/app/appState.memory';
import { handedOver } from '@/platform/media/fileHandOver.memory';
import { brokenAddresses, players } from '@/platform/media/player.memory';
import { ORVANTA_SUPABASE_URL } from '@/server/client';
import { useAppStore } from '@/store/appStore';
import { isPreparing, openViewer, type ViewerState } from './viewer';

const addressOf = (name: string) =>
  `${ORVANTA_SUPABASE_URL}/storage/v1/object/public/chat-media/${name}`;
const video: ChatMessage = { id: 'v', type: 'video', mediaUrl: addressOf('v.mp4') };
const photo: ChatMessage = { id: 'p', type: 'image', mediaUrl: addressOf('p.jpg') };

let requests = 0;
beforeEach(() => {
  requests = 0;
  // Failures are logged.
  jest.spyOn(console, 'warn').mockImplementation();
  jest.spyOn(globalThis, 'fetch').mockImplementation(async () => {
    requests += 1;
    // A new response each time, because a body can be read only once.
    return new Response('content');
  });
});

/**
 * The viewer opens items without handing out a promise, so the tests wait a moment instead.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

test('a broken item is downloaded again by itself once, then on request', async () => {
  const viewer = openViewer(photo, [photo, video]);
  await settled();
  const failNow = async () => {
    viewer.fail(viewer.store.getState().attempt);
    await settled();
  };
  const first = viewer.store.getState().attempt;
  await failNow();
  // Opening made one request and the automatic retry a second; the person sees no error yet.
  expect([requests, viewer.store.getState().error]).toEqual([2, '']);
  // Belongs to the attempt before the retry. If it counted, it would be the second failure and
  // show the error.
  viewer.fail(first);
  expect(viewer.store.getState().error).toBe('');
  await failNow();
  expect(viewer.store.getState().error).toMatch(/^This media could not be opened/);
  viewer.retry();
  await settled();
  // A photo has no player, so only this report ends the preparing.
  viewer.pictureReady();
  expect(viewer.store.getState().error).toBe('');
  expect(isPreparing(viewer.store.getState())).toBe(false);
  viewer.close();
});

test('what the server has no more can’t be downloaded again', async () => {
  for (const statusCode of ['404', '503']) {
    // Both answers have the HTTP status 400; only the `statusCode` in the body tells a missing
    // file from a passing failure.
    jest
      .spyOn(globalThis, 'fetch')
      .mockImplementation(async () => Response.json({ statusCode }, { status: 400 }));
    const viewer = openViewer({ ...photo, id: statusCode }, []);
    // Subscribing after opening is early enough: the error is set only after an awaited download.
    const failed = await new Promise<ViewerState>((resolve) =>
      viewer.store.subscribe((state) => state.error && resolve(state)),
    );
    expect(failed.isGone).toBe(statusCode === '404');
    viewer.close();
  }
});

test('a video plays until a call, the background or another item', async () => {
  const viewer = openViewer(video, [photo, video]);
  await settled();
  // Kept as an object, so it can still be checked once the viewer has moved on.
  const player = players.at(-1);
  const play = async () => {
    await viewer.play();
    expect(player?.isPlaying).toBe(true);
  };
  await play();
  setAppPhase('background');
  expect(player?.isPlaying).toBe(false);
  setAppPhase('active');
  // Returning to the foreground doesn't resume playback; it has to be started again.
  await play();
  useAppStore.getState().setCallBusy(true);
  expect(player?.isPlaying).toBe(false);
  await viewer.play();
  expect(viewer.store.getState().notice).toBe('Playback is paused during your call.');
  useAppStore.getState().setCallBusy(false);

  viewer.changeRate();
  viewer.toggleMuted();
  await play();
  // From index 1, the video, to index 0, the photo, which closes the video's player.
  viewer.step(-1);
  expect(player?.isOpen).toBe(false);
  viewer.step(1);
  await settled();
  expect(viewer.place()).toEqual({ index: 1, count: 2 });
  // Opening an item sets the rate back from 1.5 to 1, but muting is kept.
  expect(viewer.store.getState()).toMatchObject({ rate: 1, isMuted: true });

  await viewer.save();
  // The video has no `mediaName`, so the name is the last part of its address.
  expect(handedOver).toEqual([expect.objectContaining({ name: 'v.mp4' })]);
  viewer.close();
  expect(players.some(({ isOpen }) => isOpen)).toBe(false);
});

test('what is opened too late is closed again', async () => {
  const viewer = openViewer(video, []);
  // Sets the attempt to -1 while the address is still being prepared, so `open` goes no further
  // when it arrives.
  viewer.close();
  await settled();
  expect(players.at(-1)?.isOpen).toBe(false);
  brokenAddresses.clear();
});
