import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import { streamSSE } from 'hono/streaming';

import { isUuid } from '../areas/fields';
import type { Database } from '../hosted/database';
import { type Delivery, type Firebase, openFirebase, type PushData } from './firebase';

interface SentPush extends Delivery {
  id: string;
  sentAt: Date;
  userId: string;
  tokens: string[];
  data: PushData;
}

type Listener = (push: SentPush) => void;

const remembered = 1000;

const isBrowser = (token: string): boolean => isUuid(token);

const isExpired = ({ expiresAt }: SentPush) => expiresAt !== undefined && expiresAt <= new Date();

/**
 * Sends pushes to phones, through Firebase if there is an account for it. Browsers listen to a stream under
 * their push token, which is a UUID. What arrives while they are offline waits.
 */
export class PushService {
  private readonly listeners = new Map<string, Set<Listener>>();
  private readonly waiting = new Map<string, SentPush[]>();
  private readonly sent: SentPush[] = [];

  constructor(
    private readonly database: Database,
    private readonly firebase: Firebase | null = process.env.GOOGLE_APPLICATION_CREDENTIALS
      ? openFirebase()
      : null,
  ) {}

  /**
   * Values are texts, as in real pushes. `isTaken` says in the end whether there is nothing left to try: the
   * push service may be away for a while.
   */
  async send(
    userId: string,
    data: PushData,
    delivery: Delivery = {},
  ): Promise<{ isTaken: Promise<boolean> }> {
    const devices = await this.database.query<{ token: string }>(
      `select push_token as token from ov_devices
       where user_id = $1 and push_token is not null and revoked_at is null`,
      [userId],
    );
    const tokens = devices.map(({ token }) => token);
    const id = randomUUID();
    // Somebody else may use the phone by the time it arrives, or is tapped.
    const addressed = { pushId: id, recipientOvUserId: userId, ...data };
    const push = { ...delivery, id, sentAt: new Date(), userId, tokens, data: addressed };
    this.sent.unshift(push);
    this.sent.length = Math.min(this.sent.length, remembered);
    const phones = this.firebase ? tokens.filter((token) => !isBrowser(token)) : [];
    for (const token of tokens) if (!phones.includes(token)) this.deliver(token, push);
    const deliveries = phones.map((token) => this.sendToPhone(token, push));
    return { isTaken: Promise.all(deliveries).then((taken) => taken.every(Boolean)) };
  }

  private async sendToPhone(token: string, { data, ...delivery }: SentPush): Promise<boolean> {
    const outcome = await this.firebase?.(token, data, delivery);
    if (outcome === 'gone') {
      await this.database
        .query('update ov_devices set push_token = null where push_token = $1', [token])
        .catch(() => {});
    }
    return outcome !== 'put off';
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
