/*
 * Points a socket at a TCP server that accepts connections but never answers the handshake, and
 * expects a single close with code 1006 after 15 seconds.
 */
import { once } from 'node:events';
import { type AddressInfo, createServer } from 'node:net';

import { SessionSocket } from './sessionSocket';

test('a socket that a dead line never opens counts as closed, once', async () => {
  const silent = createServer().listen(0, '127.0.0.1');
  await once(silent, 'listening');
  jest.useFakeTimers();
  const socket = new SessionSocket(`ws://127.0.0.1:${(silent.address() as AddressInfo).port}`);
  const ends: number[] = [];
  socket.onclose = ({ code }) => ends.push(code);
  const failed = new Promise((resolve) => {
    socket.onerror = resolve;
  });
  // 14 s stay below the limit, and the next 1 s reaches it exactly.
  jest.advanceTimersByTime(14_000);
  expect(ends).toEqual([]);
  jest.advanceTimersByTime(1000);
  jest.useRealTimers();
  await failed;
  expect(ends).toEqual([1006]);
  silent.close();
});
