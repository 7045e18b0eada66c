import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import { streamSSE } from 'hono/streaming';

import type { Database } from '../hosted/database';

type PushData = Record<string, string>;

interface Delivery {
  /** Wakes a phone that sleeps. Android then also lets the app ring. */
  isUrgent?: boolean;
  /** A phone that can't be reached until then never gets the push. */
  expiresAt?: Date;
}

interface SentPush extends Delivery {
  id: string;
  sentAt: Date;
  userId: string;
  tokens: string[];
  data: PushData;
}

type Listener = (push: SentPush) => void;

const remembered = 1000;

const isExpired = ({ expiresAt }: SentPush) => expiresAt !== undefined && expiresAt <= new Date();

/**
 * Replaces the push service that delivers data messages to phones. Browsers listen to a stream
 * under their push token. What arrives while they are offline waits.
 */
export class PushService {
  private readonly listeners = new Map<string, Set<Listener>>();
  private readonly waiting = new Map<string, SentPush[]>();
  private readonly sent: SentPush[] = [];

  constructor(private readonly database: Database) {}

  /** Returns the number of the person's phones. Values are texts, as in real pushes. */
  async send(userId: string, data: PushData, delivery: Delivery = {}): Promise<number> {
    const devices = await this.database.query<{ token: string }>(
      `select push_token as token from ov_devices
       where user_id = $1 and push_token is not null and revoked_at is null`,
      [userId],
    );
    const tokens = devices.map(({ token }) => token);
    const sentAt = new Date();
    // Somebody else may use the phone by the time it arrives, or is tapped.
    const addressed = { recipientOvUserId: userId, ...data };
    const push = { id: randomUUID(), sentAt, userId, tokens, data: addressed, ...delivery };
    this.sent.unshift(push);
    this.sent.length = Math.min(this.sent.length, remembered);
    for (const token of tokens) this.deliver(token, push);
    return tokens.length;
  }

  /** The newest first. */
  list(): readonly SentPush[] {
    return this.sent;
  }

  private deliver(token: string, push: SentPush): void {
    const listeners = this.listeners.get(token);
    if (listeners?.size) {
      for (const listener of listeners) listener(push);
      return;
    }
    const queue = this.waiting.get(token) ?? [];
    this.waiting.set(token, [...queue, push].slice(-remembered));
  }

  /** Streams everything sent to a browser's token, for as long as it listens. */
  stream(context: Context, token: string): Response {
    return streamSSE(context, async (stream) => {
      const listener: Listener = (push) => {
        void stream.writeSSE({ id: push.id, data: JSON.stringify(push.data) });
      };
      const listeners = this.listeners.get(token) ?? new Set();
      this.listeners.set(token, listeners.add(listener));
      const missed = this.waiting.get(token) ?? [];
      this.waiting.delete(token);
      for (const push of missed) if (!isExpired(push)) listener(push);
      await new Promise<void>((resolve) => stream.onAbort(resolve));
      listeners.delete(listener);
    });
  }
}
