import { incomingCopyRules, mergeCopies } from '@/areas/messages/mergeCopies';
import type { LocalMessage, MessageInput } from '@/areas/messages/records';

export const pageSize = 40;

/**
 * The part of a conversation that an open chat shows: the phone's messages from some time on, and
 * those that aren't stored yet.
 */
export class ShownMessages {
  /** The server has been asked for the newest messages since the chat opened. */
  isSynced = false;
  /** The server has nothing older than the phone. */
  isComplete = false;
  /** `stored` has all of the phone's messages, not only the newest. */
  isWhole = false;

  private stored: readonly LocalMessage[] = [];
  private readonly unstored = new Map<string, LocalMessage>();
  private start = -Infinity;

  /** Replaces the stored messages. The first time, only the newest page counts as loaded. */
  setStored(stored: readonly LocalMessage[], isWhole = true): void {
    if (!this.stored.length) this.start = stored.at(-pageSize)?.ts ?? -Infinity;
    this.stored = stored;
    this.isWhole = isWhole;
  }

  /** Adds a message that isn't stored yet. Returns it merged with its earlier copy. */
  add(message: LocalMessage): LocalMessage {
    const { id } = message;
    const copy = this.unstored.get(id) ?? this.stored.findLast((one) => one.id === id);
    const merged = copy ? mergeCopies(copy, message, incomingCopyRules) : message;
    this.unstored.set(id, merged);
    return merged;
  }

  /** Does nothing for a message that has changed since it was stored. */
  markStored(message: MessageInput): void {
    const { id = '' } = message;
    if (this.unstored.get(id) === message) this.unstored.delete(id);
  }

  startAt(time: number): void {
    this.start = time;
  }

  hasOlder(): boolean {
    return !this.isComplete || !this.isWhole || this.firstIndex(this.start) > 0;
  }

  /**
   * Loads another page of stored messages. False at the oldest one or, unless `crossesGaps`, at a
   * gap.
   */
  extend(crossesGaps = false): boolean {
    const isEnd = (index: number) => !crossesGaps && this.stored[index]?.gapBefore === true;
    const first = this.firstIndex(this.start);
    if (first <= 0 || isEnd(first)) return false;
    let next = first - 1;
    while (next > 0 && first - next < pageSize && !isEnd(next)) next -= 1;
    this.start = this.stored[next]?.ts ?? -Infinity;
    return true;
  }

  /** Unloads everything before the newest gap. */
  stopAtGap(): void {
    const newest = this.loaded().findLast(({ gapBefore }) => gapBefore);
    if (newest) this.start = newest.ts;
  }

  /** Loads pages until this time, or until a gap. */
  extendTo(time: number): void {
    while (this.start > time && this.extend());
  }

  /** The loaded messages, oldest first. */
  loaded(): LocalMessage[] {
    return this.since(this.start);
  }

  /** All messages since a time, loaded or not. */
  since(time: number): LocalMessage[] {
    const stored = this.stored.slice(this.firstIndex(time));
    const unstored = [...this.unstored.values()].filter(({ ts }) => ts >= time);
    if (!unstored.length) return stored;
    const others = stored.filter(({ id }) => !this.unstored.has(id));
    return [...others, ...unstored].sort((one, other) => one.ts - other.ts);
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
