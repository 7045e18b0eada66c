/*
 * Checks which address mediaSource picks for a file, when it downloads, and how voice notes take
 * turns at playing. Fetch is replaced: it notes each address in downloads, or throws while
 * isOffline is set, and both are reset before each test. Downloaded copies outlive a test and are
 * named by the message's id, so a test that counts on a first download needs an id whose file
 * hasn't been downloaded before.
 */
import { players } from '@/platform/media/player.memory';
import { files } from '@/platform/storage/files.memory';
import { ORVANTA_SUPABASE_URL } from '@/server/client';
import { createPlayableSound, pictureAt, prepareMediaUri, resolveMediaUri } from './mediaSource';
import { createVoicePlayback } from './voicePlayback';

const mediaUrl = `${ORVANTA_SUPABASE_URL}/storage/v1/object/public/chat-media/a.mp4`;
const localUri = 'file:///cache/mine.jpg';
const downloads: string[] = [];
let isOffline = false;

beforeAll(() => files.write(localUri, new Uint8Array(3), 'image/jpeg'));
beforeEach(() => {
  downloads.length = 0;
  isOffline = false;
  // Failures are logged.
  jest.spyOn(console, 'warn').mockImplementation();
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (url) => {
    if (isOffline) throw new TypeError('Network request failed');
    downloads.push(String(url));
    return new Response('content');
  });
});

const gone = 'This media is no longer available on this device. Ask the sender to resend it.';

test('a file is taken from this phone, or else from the server, but from no other', async () => {
  expect(resolveMediaUri({ localUri, mediaUrl })).toBe(localUri);
  expect(resolveMediaUri({ localUri: 'file:///gone.jpg', mediaUrl })).toBe(mediaUrl);
  expect(resolveMediaUri({ mediaUrl: 'https://tracker.example/pixel.png' })).toBeNull();
  expect(await prepareMediaUri({ localUri })).toBe(localUri);
  // The file is here, but forceDownload passes over it, and without an address on the server there
  // is nothing to download.
  await expect(prepareMediaUri({ localUri }, { forceDownload: true })).rejects.toThrow(gone);
  await expect(prepareMediaUri({ localUri: 'file:///gone.jpg' })).rejects.toThrow(gone);
});

test('sounds and videos are streamed, anything else is downloaded once', async () => {
  expect(await prepareMediaUri({ id: '1', type: 'video', mediaUrl })).toBe(mediaUrl);
  expect(downloads).toEqual([]);
  const photo = { id: 'of/two', type: 'image', mediaName: 'Bundles.PNG', mediaUrl };
  // The second call comes while the first is downloading and gets the same promise from
  // mediaDownloadsInFlight. The third, below, finds the finished copy, so three calls make one
  // download.
  const [address, same] = await Promise.all([prepareMediaUri(photo), prepareMediaUri(photo)]);
  // The slash of the id becomes an underscore, or it would name a folder. The ending is that of
  // mediaName, capitals included.
  expect(address).toMatch(/\/media-playback\/of_two\.PNG$/);
  expect([same, await prepareMediaUri(photo)]).toEqual([address, address]);
  expect(downloads).toEqual([mediaUrl]);
  isOffline = true;
  const again = prepareMediaUri(photo, { forceDownload: true });
  await expect(again).rejects.toThrow('Media could not be downloaded.');
  // A download goes to a temporary address first, and only that is removed when it fails, so the
  // earlier copy still opens.
  expect(await prepareMediaUri(photo)).toBe(address);
});

test('a file counts as gone once the server has said so, not when something else has answered', async () => {
  const photo = { id: 'lost', type: 'image', mediaUrl };
  // The status alone doesn't decide: a 400 whose body says 404 counts as gone, while a 404 with a
  // web page, as a network's sign-in may send, does not.
  const answers: [status: number, body: string, sentence: string][] = [
    [400, '{"statusCode":"404","error":"not_found"}', 'This media is no longer available.'],
    [404, '<!doctype html>Please sign in', 'Media could not be downloaded.'],
    [503, '{"statusCode":"503"}', 'Media could not be downloaded.'],
  ];
  for (const [status, body, sentence] of answers) {
    // The body of a Response can be read only once, so each call gets a new one.
    jest.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(body, { status }));
    await expect(prepareMediaUri(photo)).rejects.toThrow(sentence);
  }
});

test('each group has the photo of its own, and a new one once it has changed', async () => {
  // Two of these end in 1.jpg. pictureAt takes the whole address as the id, so they still get
  // separate copies; named by the last part alone, they would share one.
  const photos = ['choir/1.jpg', 'choir/2.jpg', 'band/1.jpg'].map((path) =>
    pictureAt(`${ORVANTA_SUPABASE_URL}/storage/v1/object/public/avatars/groups/${path}`, 'Photo'),
  );
  expect(new Set(await Promise.all(photos.map((photo) => prepareMediaUri(photo)))).size).toBe(3);
});

test('what can’t be played is downloaded again, once', async () => {
  const sound = { id: 'sound', type: 'audio', mediaUrl };
  const opened: string[] = [];
  const open = async (address: string) => {
    opened.push(address);
    if (address === mediaUrl) throw new Error('Broken stream');
    return 'a player';
  };
  expect(await createPlayableSound(sound, open)).toBe('a player');
  // First the stream, then the downloaded copy. Without a mediaName, the ending mp4 comes from the
  // address.
  expect(opened).toEqual([mediaUrl, expect.stringMatching(/sound\.mp4$/)]);
  // The copy is here by now, so it is tried first, then downloaded anew and tried once more before
  // the sentence for people.
  const never = () => Promise.reject(new Error('Unknown format'));
  await expect(createPlayableSound(sound, never)).rejects.toThrow('This audio format');
});

test('one voice note plays at a time, and each goes on where it was', async () => {
  const [one, other] = [createVoicePlayback(), createVoicePlayback()];
  const first = { id: '1', type: 'audio', mediaUrl };
  const second = { ...first, id: '2' };
  await one.toggle(first);
  const player = players.at(-1);
  player?.report({ position: 4000 });
  await other.toggle(second);
  expect([player?.isPlaying, players.at(-1)?.isPlaying]).toEqual([false, true]);
  // A position of 4000 is expected as 0.4, a share of the sound's length, which is thus 10,000
  // here.
  expect(one.store.getState()).toMatchObject({
    playingVoiceId: '',
    pausedVoiceId: '1',
    voiceProgress: { 1: 0.4 },
  });
  await one.toggle(first);
  // Still two players: the paused one was kept and goes on, where a new one would start from the
  // beginning.
  expect([players.length, player?.isPlaying]).toEqual([2, true]);

  // Two quick presses: the note isn't open yet when it is stopped again.
  const opening = one.toggle(second);
  await one.toggle(second);
  await opening;
  expect(players.some(({ isPlaying }) => isPlaying)).toBe(false);
  expect(one.store.getState()).toMatchObject({ playingVoiceId: '', pausedVoiceId: '' });

  await other.toggle(second);
  // Taken by its index, as the quick presses may have added a player after it. At its end a note's
  // player is closed and its progress returns to 0, so the next press starts it over.
  players[1]?.report({ position: 10_000, hasEnded: true });
  expect(players[1]?.isOpen).toBe(false);
  expect(other.store.getState()).toMatchObject({ playingVoiceId: '', voiceProgress: { 2: 0 } });
});
