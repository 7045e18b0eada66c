/*
 * Relays TCP connections to the server through a local port and adds up the size of each chunk on
 * its way. `bytes` returns the running total, so callers compare two readings to get the traffic
 * between them.
 */
import { connect, createServer, type Socket } from 'node:net';

/** Another address of the server, which counts all bytes that go through it, in both directions. */
export async function meter(server: string) {
  const { hostname, port } = new URL(server);
  let bytes = 0;
  function pass(from: Socket, to: Socket): void {
    from.on('data', (data) => {
      bytes += data.length;
    });
    from.on('error', () => to.destroy());
    from.pipe(to);
  }
  const relay = createServer((phone) => {
    const upstream = connect(Number(port), hostname);
    pass(phone, upstream);
    pass(upstream, phone);
  });
  // Port 0 lets the system pick a free one, read below.
  await new Promise<void>((resolve) => relay.listen(0, '127.0.0.1', resolve));
  const place = relay.address();
  if (!place || typeof place === 'string') throw new Error('The relay has no port.');
  return { address: `http://127.0.0.1:${place.port}`, bytes: () => bytes };
}
