import { byTime } from '@/areas/messages/localRecord';
import { incomingCopyRules, mergeCopies } from '@/areas/messages/mergeCopies';
import type { LocalMessage, MessageInput } from '@/areas/messages/records';
import { willBeSent } from '@/areas/messages/status';
import { messageMatchesReference } from './reference';

export const pageSize = 40;

/** In milliseconds. A message may arrive this long after others that were sent later. */
const maxLateness = 120_000;

/**
 * The part of a conversation that an open chat shows: the phone's messages from some time on, and
 * those that aren't stored yet.
 */
export class ShownMessages {
  /** The server has been asked for the newest messages since the chat opened. */
  isSynced = false;
  /** `stored` has all of the phone's messages, not only the newest. */
  isWhole = false;

  /** Up to here, nothing that arrives live can have been missed. Null until the next sync. */
  followedTo: number | null = null;

  /** Nothing that was sent up to here is missing. -Infinity until the server has said so. */
  private completeTo = -Infinity;

  private stored: readonly LocalMessage[] = [];
  private readonly unstored = new Map<string, LocalMessage>();
  private start = -Infinity;
  /** No message that waits to be sent is older. */
  private waitingSince = Infinity;

  /** Replaces the stored messages. The first time, only the newest page counts as loaded. */
  setStored(stored: readonly LocalMessage[], isWhole = true): void {
    if (!this.stored.length) this.start = stored.at(-pageSize)?.ts ?? -Infinity;
    // Later ones come through `add`, so that not each change looks through all messages.
    if (!this.isWhole) this.noteWaiting(stored.find(willBeSent));
    this.stored = stored;
    this.isWhole = isWhole;
  }

  /** Adds a message that was written just now, so that there can be no copy of it. */
  addNew(message: LocalMessage): void {
    this.unstored.set(message.id, message);
    this.noteWaiting(message);
  }

  /**
   * Adds a message that isn't stored yet, merged with its earlier copy. Returns null if the stored one
   * says the same.
   */
  add(message: LocalMessage): LocalMessage | null {
    const { id } = message;
    if (this.unstored.get(id) === message) return message;
    const stored = this.stored.findLast((one) => one.id === id);
    const copy = this.unstored.get(id) ?? stored;
    const merged = copy ? mergeCopies(copy, message, incomingCopyRules) : message;
    if (merged === stored) return null;
    this.unstored.set(id, merged);
    if (willBeSent(merged)) this.noteWaiting(merged);
    return merged;
  }

  private noteWaiting(message?: MessageInput): void {
    this.waitingSince = Math.min(this.waitingSince, message?.ts ?? Infinity);
  }

  /** Call it for each message that was stored. One that has changed since stays unstored. */
  markStored(message: MessageInput): void {
    const { id = '' } = message;
    // It may come from elsewhere, such as another chat.
    if (willBeSent(message)) this.noteWaiting(message);
    if (this.unstored.get(id) === message) this.unstored.delete(id);
  }

  /** Forgets a message that isn't stored. */
  drop(id: string): void {
    this.unstored.delete(id);
  }

  loadFrom(time: number): void {
    this.start = Math.min(this.start, time);
  }

  unloadBefore(time: number): void {
    this.start = Math.max(this.start, time);
  }

  hasOlder(): boolean {
    return !this.isWhole || this.firstIndex(this.start) > 0 || !this.isComplete();
  }

  /** Call it once the phone has all that the server has up to this time. */
  noteComplete(time: number): void {
    this.completeTo = Math.max(this.completeTo, time);
  }

  /** The phone has everything older than the loaded messages. More may have come after a gap since. */
  isComplete(): boolean {
    const oldest = this.oldestSent()?.ts ?? 0;
    return oldest <= this.completeTo || this.knownSince(oldest) <= this.completeTo;
  }

  /**
   * Loads another page of stored messages. False at the oldest one and, unless `crossesGaps`, where
   * others may be missing.
   */
  extend(crossesGaps = this.isComplete()): boolean {
    const first = this.firstIndex(this.start);
    const oldest = this.oldestSent()?.ts ?? this.start;
    const end = crossesGaps ? 0 : this.firstIndex(this.knownSince(oldest));
    if (first <= end) return false;
    this.start = this.stored[Math.max(end, first - pageSize)]?.ts ?? -Infinity;
    return true;
  }

  /** The oldest loaded message that the server has too. */
  oldestSent(): LocalMessage | undefined {
    return this.loaded().find(({ supabaseId }) => supabaseId);
  }

  /** How far back from this time the phone has everything that the server has. */
  knownSince(time: number): number {
    let since = time;
    for (let index = this.stored.length - 1; index >= 0; index--) {
      const { ts = 0, knownFrom = ts } = this.stored[index] ?? {};
      // All others are older still.
      if (ts < since) break;
      const isConnected = ts === since || ts - maxLateness >= since;
      if (isConnected && knownFrom < since) since = knownFrom;
    }
    return since;
  }

  /**
   * Call it for each message that arrives live. Returns since when everything is known up to it;
   * undefined where that isn't certain.
   */
  followTo(time: number): number | undefined {
    const since = this.followedTo;
    if (since === null || time <= since) return undefined;
    this.followedTo = time;
    return since;
  }

  /** Loads pages until this time, or until a gap. */
  extendTo(time: number): void {
    while (this.start > time && this.extend());
  }

  /** The loaded messages and all that wait to be sent, oldest first. */
  loaded(): LocalMessage[] {
    if (this.waitingSince >= this.start) return this.since(this.start);
    return this.since(this.waitingSince).filter((one) => one.ts >= this.start || willBeSent(one));
  }

  /** The stored messages that wait to be sent, loaded or not. */
  waiting(): LocalMessage[] {
    return this.stored.slice(this.firstIndex(this.waitingSince)).filter(willBeSent);
  }

  /** All messages since a time, loaded or not. */
  since(time: number): LocalMessage[] {
    const stored = this.stored.slice(this.firstIndex(time));
    const unstored = [...this.unstored.values()].filter(({ ts }) => ts >= time);
    if (!unstored.length) return stored;
    const others = stored.filter(({ id }) => !this.unstored.has(id));
    return [...others, ...unstored].sort(byTime);
  }

  /** A message by one of its ids, loaded or not. */
  find(reference: string): LocalMessage | undefined {
    return this.since(-Infinity).findLast((one) => messageMatchesReference(one, reference));
  }

  private firstIndex(time: number): number {
    let low = 0;
    let high = this.stored.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if ((this.stored[middle]?.ts ?? 0) < time) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}
