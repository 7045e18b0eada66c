import { once } from 'node:events';
import { createServer, type IncomingMessage, request, type ServerResponse } from 'node:http';
import { type AddressInfo, connect, type Socket } from 'node:net';
import type { Readable, Writable } from 'node:stream';
import { setTimeout } from 'node:timers/promises';

/**
 * What becomes of a request: its answer stops halfway; the server does it, and the answer gets lost; or it never
 * arrives, as a network that wants people to sign in shows its own page instead.
 */
type Fault = 'stall' | 'lose' | 'portal';

export interface WeakLine {
  /** Open phones with this address instead of the server's. */
  address: string;
  /** Spoils all requests with an effect, from now on. Returns how many it has met. */
  spoil(fault: Fault): () => number;
  /** Every request takes 1.5 s longer, and 20 KB/s is all that goes through. */
  slowDown(): void;
  mend(): void;
  stop(): void;
}

const latency = 1500;
/** In bytes, every tenth of a second. */
const share = 2000;

const portalPage = '<!doctype html><title>Free Wi-Fi</title><h1>Please sign in</h1>';

/** A line between phones and the server that can be up and carry nothing. */
export async function openWeakLine(serverAddress: string): Promise<WeakLine> {
  const server = new URL(serverAddress);
  const sockets = new Set<Socket>();
  let isSlow = false;
  let fault: Fault | null = null;
  let spoiled = 0;

  async function carry(from: Readable, to: Writable): Promise<void> {
    for await (const part of from as AsyncIterable<Buffer>) {
      const step = isSlow ? share : part.length;
      for (let start = 0; start < part.length; start += step) {
        if (isSlow) await setTimeout(100);
        to.write(part.subarray(start, start + step));
      }
    }
    to.end();
  }

  async function forward(asked: IncomingMessage, reply: ServerResponse): Promise<void> {
    if (isSlow) await setTimeout(latency);
    const met = ['GET', 'HEAD', 'OPTIONS'].includes(asked.method!) ? null : fault;
    if (met) spoiled += 1;
    if (met === 'portal') {
      asked.resume();
      reply.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(portalPage);
      return;
    }
    const { method, url, headers } = asked;
    const sent = request(new URL(url!, server), { method, headers });
    const answered = once(sent, 'response') as Promise<[IncomingMessage]>;
    await Promise.all([carry(asked, sent), answered]);
    const [answer] = await answered;
    if (met === 'lose') {
      answer.resume();
      reply.destroy();
      return;
    }
    reply.writeHead(answer.statusCode!, answer.headers);
    if (met === 'stall') {
      answer.resume();
      reply.flushHeaders();
      return;
    }
    await carry(answer, reply);
  }

  const line = createServer((asked, reply) => {
    // Whoever asked is gone, or the server has ended.
    forward(asked, reply).catch(() => reply.destroy());
  });
  line.on('connection', (socket) => sockets.add(socket));
  line.on('upgrade', ({ url, rawHeaders }: IncomingMessage, socket: Socket, head: Buffer) => {
    const names = rawHeaders.filter((_, index) => index % 2 === 0);
    const fields = names.map((name, index) => `${name}: ${rawHeaders[2 * index + 1]}`);
    const sent = connect(Number(server.port), server.hostname);
    sockets.add(sent);
    sent.write([`GET ${url} HTTP/1.1`, ...fields, '', ''].join('\r\n'));
    sent.write(head);
    for (const end of [socket, sent]) end.on('error', () => {});
    socket.pipe(sent).pipe(socket);
  });
  line.listen(0, '127.0.0.1');
  await once(line, 'listening');

  return {
    address: `http://127.0.0.1:${(line.address() as AddressInfo).port}`,
    spoil(next) {
      fault = next;
      spoiled = 0;
      return () => spoiled;
    },
    slowDown() {
      isSlow = true;
    },
    mend() {
      isSlow = false;
      fault = null;
    },
    stop() {
      line.close();
      for (const socket of sockets) socket.destroy();
    },
  };
}
