import type { WebSocket } from 'ws';

import type { Caller } from '../database';
import { describeFailure } from '../failures';
import type { Change, ChangeFeed } from './changes';

/** A change that a phone asked for, but may not be allowed to see. */
export interface Letter {
  socket: WebSocket;
  /** The same for all letters of a socket. */
  caller: Caller;
  change: Change;
  send: () => void;
}

/** How many phones are served at once: each takes a connection. */
const atOnce = 4;

/**
 * Sends each phone the changes that the row policies allow, in order. The busier the server, the
 * more changes wait for each phone, and one query checks them all.
 */
export class Outbox {
  private readonly waiting = new Map<WebSocket, Letter[]>();
  private readonly served = new Set<WebSocket>();

  constructor(private readonly feed: ChangeFeed) {}

  add(letters: Letter[]): void {
    for (const letter of letters) {
      const waiting = this.waiting.get(letter.socket);
      if (waiting) waiting.push(letter);
      else this.waiting.set(letter.socket, [letter]);
    }
    this.serveNext();
  }

  private serveNext(): void {
    for (const [socket, letters] of this.waiting) {
      if (this.served.size >= atOnce) return;
      if (this.served.has(socket)) continue;
      this.waiting.delete(socket);
      this.served.add(socket);
      void this.serve(socket, letters).then(() => {
        this.served.delete(socket);
        this.serveNext();
      });
    }
  }

  private async serve(socket: WebSocket, letters: Letter[]): Promise<void> {
    const [first] = letters;
    if (!first || socket.readyState !== socket.OPEN) return;
    try {
      const changes = letters.map(({ change }) => change);
      const visible = await this.feed.visibleTo(first.caller, changes);
      for (const { change, send } of letters) if (visible.has(change)) send();
    } catch (error) {
      // A failure for one phone must not affect the others.
      console.error(`A subscriber was dropped: ${describeFailure(error)}`);
      socket.terminate();
    }
  }
}
