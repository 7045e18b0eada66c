import { byTime, localMessageServerIds } from './localRecord';
import type { LocalMessage } from './records';
import { willBeSent } from './status';

export type Merge = (earlier: LocalMessage, later: LocalMessage) => LocalMessage;

/** The messages of a conversation, oldest first, with fast lookups by id and time. */
export class MessageList {
  private readonly sorted: LocalMessage[] = [];
  private handedOut: readonly LocalMessage[] | null = null;
  private readonly byId = new Map<string, LocalMessage>();
  private readonly idByServerId = new Map<string, string>();
  private readonly waiting = new Set<LocalMessage>();

  get length(): number {
    return this.sorted.length;
  }

  /** The same array until something changes. */
  get messages(): readonly LocalMessage[] {
    this.handedOut ??= [...this.sorted];
    return this.handedOut;
  }

  /** So many of the newest messages, and before them those that have yet to be sent. */
  newest(length: number): LocalMessage[] {
    const start = Math.max(this.sorted.length - length, 0);
    const older = [...this.waiting].filter((message) => this.indexOf(message) < start);
    older.sort(byTime);
    return [...older, ...this.sorted.slice(start)];
  }

  /**
   * Adds a message or merges it with its copies. `hasReplaced` tells that copies under other ids
   * were removed. Null for a message that was refused or changes nothing.
   */
  add(message: LocalMessage, merge: Merge): { stored: LocalMessage; hasReplaced: boolean } | null {
    const copies = this.copiesOf(message);
    // Ids come from other phones: refuse a message that would overwrite another sender's.
    if (copies.some((copy) => isFromSomeoneElse(copy, message))) return null;
    const [first, ...others] = copies;
    const earlier = first && others.reduce((merged, copy) => merge(copy, merged), first);
    const merged = earlier ? merge(earlier, message) : message;
    const clientId = merged.clientMessageId;
    const stored = clientId && merged.id !== clientId ? { ...merged, id: clientId } : merged;

    if (stored === first && !others.length) return null;

    this.handedOut = null;
    const same = copies.find((copy) => copy.id === stored.id);
    for (const copy of copies) if (copy !== same || copy.ts !== stored.ts) this.remove(copy);
    if (same && same.ts === stored.ts) {
      this.sorted[this.indexOf(same)] = stored;
      this.waiting.delete(same);
    } else this.sorted.splice(this.indexAfter(stored), 0, stored);
    if (willBeSent(stored)) this.waiting.add(stored);
    this.byId.set(stored.id, stored);
    for (const id of localMessageServerIds(stored)) this.idByServerId.set(id, stored.id);
    return { stored, hasReplaced: copies.some((copy) => copy.id !== stored.id) };
  }

  /** The copy with the same id comes first. */
  private copiesOf(message: LocalMessage): LocalMessage[] {
    const ids = new Set([message.id]);
    for (const serverId of localMessageServerIds(message))
      ids.add(this.idByServerId.get(serverId) ?? '');
    return [...ids].map((id) => this.byId.get(id)).filter((copy) => copy !== undefined);
  }

  remove(message: LocalMessage): void {
    this.handedOut = null;
    this.byId.delete(message.id);
    this.waiting.delete(message);
    this.sorted.splice(this.indexOf(message), 1);
  }

  private indexOf(message: LocalMessage): number {
    return this.sorted.lastIndexOf(message, this.indexAfter(message) - 1);
  }

  /** The index of the first later message. */
  private indexAfter(message: LocalMessage): number {
    let start = 0;
    let end = this.sorted.length;
    while (start < end) {
      const middle = (start + end) >> 1;
      const other = this.sorted[middle];
      if (other && byTime(other, message) <= 0) start = middle + 1;
      else end = middle;
    }
    return start;
  }
}

const isFromSomeoneElse = (one: LocalMessage, other: LocalMessage): boolean =>
  Boolean(one.senderOvUserId && other.senderOvUserId) &&
  one.senderOvUserId !== other.senderOvUserId;
