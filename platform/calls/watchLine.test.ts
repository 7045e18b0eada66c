/*
 * Runs watchLine on fake time with a made-up packet count, and checks that it reports a change
 * once and nothing after it is stopped.
 */
import { watchLine } from './watchLine';

test('a line over which nothing comes in is dead until something does', async () => {
  jest.useFakeTimers();
  const heard: boolean[] = [];
  // A device that doesn't count is no dead line.
  let packetsReceived: number | undefined;
  const report = {
    forEach: (see: (stats: object) => void) => see({ type: 'transport', packetsReceived }),
  };
  const track = { getRTCStatsReport: async () => report as unknown as RTCStatsReport };
  const stop = watchLine(
    () => [track],
    (isDead) => heard.push(isDead),
  );
  await jest.advanceTimersByTimeAsync(10_000);
  for (packetsReceived = 1; packetsReceived < 5; packetsReceived++) {
    await jest.advanceTimersByTimeAsync(2000);
  }
  // New packets came every 2000 ms, which is within the 2500 ms allowed.
  expect(heard).toEqual([]);
  // The loop left the count at 5. It is first seen after 1000 ms, and 3000 ms later the line is
  // dead.
  await jest.advanceTimersByTimeAsync(4000);
  expect(heard).toEqual([true]);
  packetsReceived += 1;
  await jest.advanceTimersByTimeAsync(1000);
  expect(heard).toEqual([true, false]);
  stop();
  await jest.advanceTimersByTimeAsync(10_000);
  expect(heard).toHaveLength(2);
  jest.useRealTimers();
});
