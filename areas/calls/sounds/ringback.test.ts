/*
 * Checks that overlapping starts of the dial tone leave only the last one playing, by letting the
 * test decide when each sound loads or fails.
 */
import { startLoop } from '@/platform/sound/sounds';
import { startDialTone, stopDialTone } from './ringback';

jest.mock('@/platform/sound/sounds', () => ({ startLoop: jest.fn() }));

/** A sound that takes its time to load. */
function nextSound() {
  const stop = jest.fn();
  // Replaced once startLoop is called, which is why the returned object wraps load and fail
  // instead of handing out these empty functions.
  let load = () => {};
  let fail = () => {};
  jest.mocked(startLoop).mockImplementationOnce(
    () =>
      new Promise((resolve, reject) => {
        load = () => resolve({ stop });
        fail = () => reject(new Error('It cannot be played.'));
      }),
  );
  return { stop, load: () => load(), fail: () => fail() };
}

test('only the tone of the last start sounds, and none after a stop', async () => {
  jest.spyOn(console, 'warn').mockImplementation();
  // The prepared sounds are used up in order, one for each start.
  const [first, second, third] = [nextSound(), nextSound(), nextSound()];
  const starts = [startDialTone('uk'), startDialTone('no such tone'), startDialTone('us')];
  // Runs before anything is awaited, so each start must have called startLoop synchronously. The
  // sounds finish out of order on purpose.
  third.load();
  first.fail();
  second.load();
  await Promise.all(starts);
  expect(jest.mocked(startLoop).mock.calls.map(([file]) => file)).toEqual([
    'assets/dialtones/uk.wav',
    'assets/dialtones/did-oz.wav',
    'assets/dialtones/us.wav',
  ]);
  // The second sound loaded after a newer start and was stopped, while the third is still playing.
  expect([second.stop, third.stop].map((stop) => stop.mock.calls.length)).toEqual([1, 0]);

  const late = nextSound();
  const start = startDialTone('uk');
  stopDialTone();
  late.load();
  await start;
  expect([third.stop, late.stop].map((stop) => stop.mock.calls.length)).toEqual([1, 1]);
});
