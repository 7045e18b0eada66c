/*
 * Keeps WebSocket clients in channels and sends them broadcasts, presence and table changes. A
 * socket starts as an anonymous caller, a `session` frame gives it a session, and `receive` sorts
 * all its frames. Joining puts a member into `channels`, and one with an account also into
 * `subscribers` and `filterCounts`; `unfollow` undoes the latter two together. Table changes come
 * the other way: the feed calls `deliver`, `lettersOf` finds the members whose filters match, and
 * the outbox takes the letters.
 */
import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';

import { maxMessage } from '../../limits';
import { type Caller, type Database, sessionOf } from '../database';
import { describeFailure } from '../failures';
import {
  type Change,
  ChangeFeed,
  type ChangeFilter,
  isWanted,
  type Row,
  readFilter,
} from './changes';
import { type Broadcast, decodeFrame, encodeBroadcast, encodeFrame, type Frame } from './frames';
import { type Letter, Outbox } from './outbox';
import { Subscribers } from './subscribers';

/**
 * What a client sends with `phx_join`. What it leaves out is off: no table changes, no echo of its
 * own broadcasts, no answer to them, no presence messages.
 */
interface JoinConfig {
  postgres_changes?: unknown[];
  broadcast?: { self?: boolean; ack?: boolean };
  presence?: { key?: string; enabled?: boolean };
}

/** A client in a channel. */
interface Member {
  topic: string;
  socket: WebSocket;
  /**
   * The same object in all channels of the socket, so a later `session` frame counts for those
   * already joined.
   */
  caller: Caller;
  config: JoinConfig;
  /**
   * The client learns each `id` from the reply to its join, and each change names the ids that it
   * matches.
   */
  filters: (ChangeFilter & { id: number })[];
  /** The last table change from before it joined. Infinity for who may not follow any. */
  joinedAfter: number;
  presenceKey: string;
  /**
   * What it tracked last. Missing before the first `track` and after any other presence event.
   */
  presence?: Row;
  /** Set for who may follow tables. */
  account?: string;
}

/** Of one account, whose phones follow a few tables for each list that is open, and each contact in view. */
const maxFilters = 2000;

/**
 * Of each frame only what differs from those before it is sent: most rows come several times, such as a message and
 * its receipts. The small window holds the last few, and costs 64 kB for each phone.
 */
const compression = { serverMaxWindowBits: 13, zlibDeflateOptions: { memLevel: 6 } };

/**
 * By presence key. Members with the same key share an entry: two phones under `ann` give `{ ann: {
 * metas: [first, second] } }`.
 */
type PresenceState = Record<string, { metas: Row[] }>;

/** Channels with table changes, broadcasts and presence, as the client library expects them. */
export class Realtime {
  private readonly sockets = new WebSocketServer({
    noServer: true,
    maxPayload: maxMessage,
    perMessageDeflate: compression,
  });
  /**
   * By topic, then by socket, so a socket is in a topic at most once. `leave` removes a topic with
   * its last member.
   */
  private readonly channels = new Map<string, Map<WebSocket, Member>>();
  private readonly subscribers = new Subscribers<Member>();
  /**
   * How many filters an account has over all its sockets and channels, for `maxFilters`.
   */
  private readonly filterCounts = new Map<string, number>();
  private readonly feed: ChangeFeed;
  private readonly outbox: Outbox;
  private lastId = 0;

  constructor(private readonly database: Database) {
    // The outbox needs the feed, so it is made second. The callback looks it up only when changes
    // come.
    this.feed = new ChangeFeed(database.apart(), (changes) => this.deliver(changes));
    this.outbox = new Outbox(this.feed);
  }

  start(): Promise<void> {
    return this.feed.start();
  }

  async stop(): Promise<void> {
    for (const socket of this.sockets.clients) socket.terminate();
    await this.feed.stop();
  }

  accept(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    this.sockets.handleUpgrade(request, socket, head, (client) => {
      const address = request.socket.remoteAddress ?? '';
      // A new object for each socket, since `receive` writes the session into its headers.
      this.open(client, { role: 'anon', headers: {}, address });
    });
  }

  /** Sends to everyone in a channel, and to the sender only if it asked for that. */
  broadcast(topic: string, message: Broadcast, sender?: WebSocket): void {
    // Encoded once for all members. Without a sender everyone gets it, as no socket equals
    // `undefined`.
    const frame = encodeBroadcast(topic, message);
    for (const { socket, config } of this.membersOf(topic)) {
      if (socket !== sender || config.broadcast?.self) socket.send(frame);
    }
  }

  /** False if the caller may not broadcast there. Without a session nobody may. */
  async broadcastAs(
    caller: Caller,
    topic: string,
    message: Broadcast,
    sender?: WebSocket,
  ): Promise<boolean> {
    if (!sessionOf(caller)) return false;
    // `realtime:typing` is asked about as `typing`.
    const name = topic.replace(/^realtime:/, '');
    const sql = 'select realtime.may_broadcast($1) as answer';
    // No row gives null, which counts as a refusal.
    const isAllowed = (await this.ask<boolean>(caller, sql, [name])) === true;
    if (isAllowed) this.broadcast(topic, message, sender);
    return isAllowed;
  }

  private open(socket: WebSocket, caller: Caller): void {
    socket.on('message', (data, isBinary) => {
      try {
        // Also throws for an invalid token, which closes the socket like an unreadable frame.
        // Failures after an `await` don't arrive here, so `receive` and `join` handle those
        // themselves.
        this.receive(socket, caller, decodeFrame(data as Buffer, isBinary));
      } catch {
        // 1007: the message could not be read.
        socket.close(1007);
      }
    });
    // The library closes the socket itself, but without a listener a broken frame would end the
    // process.
    socket.on('error', () => {});
    socket.on('close', () => {
      // `leave` passes over topics that the socket isn't in. A Map may lose entries while its keys
      // are being read.
      for (const topic of this.channels.keys()) this.leave(socket, topic);
    });
  }

  private receive(socket: WebSocket, caller: Caller, frame: Frame): void {
    const { topic, event, payload } = frame;
    const member = this.channels.get(topic)?.get(socket);
    if (topic === 'phoenix' && event === 'session') {
      // Browsers can't send headers with a socket, so the session comes in the first message.
      caller.headers['x-orvanta-session'] = headerOf((payload as { token: unknown }).token);
      return;
    }
    // Heartbeats and access tokens are only acknowledged. The session comes from the `session`
    // frame alone.
    if (topic === 'phoenix' || event === 'access_token') return reply(socket, frame);
    if (event === 'phx_join') {
      return this.join(socket, caller, frame, (payload as { config: JoinConfig }).config);
    }
    if (event === 'phx_leave') {
      this.leave(socket, topic);
      return reply(socket, frame);
    }
    if (!member) return reply(socket, frame, { reason: 'unmatched topic' }, 'error');
    if (event === 'broadcast') {
      // Not awaited, so later frames may be handled before this one. Without the `catch`, a
      // failing query would be an unhandled rejection.
      void this.receiveBroadcast(member, frame).catch((error: unknown) => {
        console.error(`A broadcast could not be handed on: ${describeFailure(error)}`);
      });
    } else if (event === 'presence') {
      this.changePresence(member, topic, payload as { event: string; payload: Row });
      reply(socket, frame);
    }
  }

  private async receiveBroadcast({ socket, caller, config }: Member, frame: Frame) {
    const { topic, payload } = frame;
    const isSent = await this.broadcastAs(caller, topic, payload as Broadcast, socket);
    // Without `ack` the sender hears nothing, not even of a refusal.
    if (!config.broadcast?.ack) return;
    if (isSent) reply(socket, frame);
    else reply(socket, frame, { reason: 'not allowed' }, 'error');
  }

  private join(socket: WebSocket, caller: Caller, frame: Frame, config: JoinConfig): void {
    const { topic } = frame;
    // Read before anything is stored: if a filter is refused, a former membership stays as it was.
    const filters = (config.postgres_changes ?? []).map((wanted) => ({
      ...readFilter(wanted),
      id: this.nextId(),
    }));
    // `||` gives an empty key a random one too.
    const presenceKey = config.presence?.key || randomUUID();
    const members = this.channels.get(topic) ?? new Map<WebSocket, Member>();
    this.channels.set(topic, members);
    // Until `follow` has caught up, Infinity holds back every change, as no number is above it.
    const member: Member = {
      ...{ topic, socket, caller, config, filters, presenceKey },
      joinedAfter: Infinity,
    };
    const former = members.get(socket);
    // Joining again replaces the member. The former one's filters would otherwise go on counting
    // and matching.
    if (former) this.unfollow(former);
    // Has to come before `follow`, which checks that this member is still the current one.
    members.set(socket, member);
    if (!filters.length) return this.welcome(member, frame);
    this.follow(member).then(
      () => {
        this.welcome(member, frame);
        send(socket, topic, 'system', { extension: 'postgres_changes', status: 'ok' });
      },
      // The client tries again.
      () => socket.terminate(),
    );
  }

  private async follow(member: Member): Promise<void> {
    const { caller, topic, socket, filters } = member;
    if (!sessionOf(caller)) return;
    const account = await this.ask<string>(caller, 'select realtime.account() as answer');
    // It may have left meanwhile.
    if (!account || this.channels.get(topic)?.get(socket) !== member) return;
    // Exactly 2000 are allowed. With 1990 followed, 20 more give 2010, so the join fails and the
    // socket is ended.
    const count = (this.filterCounts.get(account) ?? 0) + filters.length;
    if (count > maxFilters) throw new Error('This account follows too much.');
    this.filterCounts.set(account, count);
    // Set along with the count and before the next `await`, so that leaving during `catchUp` takes
    // back both.
    member.account = account;
    this.subscribers.add(member);
    member.joinedAfter = await this.feed.catchUp();
  }

  /**
   * The query has to name its column `answer`. Null if there is no row.
   */
  private ask<Answer>(caller: Caller, sql: string, values: unknown[] = []): Promise<Answer | null> {
    return this.database.as(caller, async (transaction) => {
      const { rows } = await transaction.query<{ answer: Answer }>(sql, values);
      return rows[0]?.answer ?? null;
    });
  }

  private welcome({ socket, config, filters }: Member, frame: Frame): void {
    reply(socket, frame, { postgres_changes: filters });
    if (!config.presence?.enabled) return;
    const present = presenceOf([...this.membersOf(frame.topic)]);
    send(socket, frame.topic, 'presence_state', present);
  }

  private leave(socket: WebSocket, topic: string): void {
    const members = this.channels.get(topic);
    const member = members?.get(socket);
    if (!members || !member) return;
    this.unfollow(member);
    members.delete(socket);
    if (!members.size) this.channels.delete(topic);
    // The member is already removed here, so only those who stay are told.
    if (member.presence) this.tellPresence(topic, {}, presenceOf([member]));
  }

  private unfollow(member: Member): void {
    const { account, filters } = member;
    if (!account) return;
    this.subscribers.remove(member);
    // Last use removes the entry: 3 followed less 3 leaves 0, and the account is deleted from the
    // map.
    const count = (this.filterCounts.get(account) ?? 0) - filters.length;
    if (count > 0) this.filterCounts.set(account, count);
    else this.filterCounts.delete(account);
  }

  private changePresence(
    member: Member,
    topic: string,
    change: { event: string; payload: Row },
  ): void {
    // Taken before the change, so that tracking again tells of the old state as left and the new
    // one as joined, in one message.
    const before = presenceOf([member]);
    member.presence =
      change.event === 'track' ? { phx_ref: String(this.nextId()), ...change.payload } : undefined;
    this.tellPresence(topic, presenceOf([member]), before);
  }

  private tellPresence(topic: string, joins: PresenceState, leaves: PresenceState): void {
    for (const { socket, config } of this.membersOf(topic)) {
      if (config.presence?.enabled) send(socket, topic, 'presence_diff', { joins, leaves });
    }
  }

  private async deliver(changes: Change[]): Promise<void> {
    // `Promise.all` keeps the order of the changes, whichever description is ready first.
    const letters = await Promise.all(changes.map((change) => this.lettersOf(change)));
    this.outbox.add(letters.flat());
  }

  private async lettersOf(change: Change): Promise<Letter[]> {
    // Fetched once for each change and shared by all its letters.
    const data = await this.feed.describe(change);
    const letters: Letter[] = [];
    for (const { topic, socket, caller, filters, joinedAfter } of this.subscribers.of(change)) {
      if (change.number <= joinedAfter) continue;
      // A member gets one letter for a change, with the ids of all its filters that match.
      const ids = filters.filter((wanted) => isWanted(wanted, change)).map(({ id }) => id);
      if (!ids.length) continue;
      letters.push({
        ...{ socket, caller, change },
        send: () => send(socket, topic, 'postgres_changes', { ids, data }),
      });
    }
    return letters;
  }

  private membersOf(topic: string): Iterable<Member> {
    return this.channels.get(topic)?.values() ?? [];
  }

  private nextId(): number {
    this.lastId += 1;
    return this.lastId;
  }
}

/** Only characters that a header may have. */
function headerOf(value: unknown): string {
  // A control character such as `\0` or a line break throws, and `open` then closes the socket.
  if (typeof value === 'string' && /^[\x20-\x7e]*$/.test(value)) return value;
  throw new Error('Invalid session token.');
}

function send(socket: WebSocket, topic: string, event: string, payload: unknown): void {
  socket.send(encodeFrame({ joinRef: null, ref: null, topic, event, payload }));
}

function reply(socket: WebSocket, frame: Frame, response: object = {}, status = 'ok'): void {
  // Keeps the frame's topic and refs, by which the client finds the request that this answers.
  socket.send(encodeFrame({ ...frame, event: 'phx_reply', payload: { status, response } }));
}

function presenceOf(members: Member[]): PresenceState {
  // Clients choose the keys, even `__proto__`.
  const state = Object.create(null) as PresenceState;
  for (const { presenceKey, presence } of members) {
    if (!presence) continue;
    state[presenceKey] ??= { metas: [] };
    state[presenceKey].metas.push(presence);
  }
  return state;
}
