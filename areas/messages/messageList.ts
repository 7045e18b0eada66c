import { localMessageServerIds } from './localRecord';
import type { LocalMessage } from './records';

/** How two copies of one message become one. */
export type Merge = (earlier: LocalMessage, later: LocalMessage) => LocalMessage;

/** The messages of a conversation, oldest first. Each step costs the same, however long it is. */
export class MessageList {
  readonly sorted: LocalMessage[] = [];
  private readonly byId = new Map<string, LocalMessage>();
  private readonly idByServerId = new Map<string, string>();

  /**
   * Adds a message, or merges it with the copies that are here. Returns what is here now, and
   * whether copies under other ids have gone.
   */
  add(message: LocalMessage, merge: Merge): { stored: LocalMessage; hasReplaced: boolean } | null {
    const copies = this.copiesOf(message);
    // Ids come from other people's phones: nobody changes someone else's message with them.
    if (copies.some((copy) => isFromSomeoneElse(copy, message))) return null;
    const [first, ...others] = copies;
    const earlier = first && others.reduce((merged, copy) => merge(copy, merged), first);
    const merged = earlier ? merge(earlier, message) : message;
    const clientId = merged.clientMessageId;
    const stored = clientId && merged.id !== clientId ? { ...merged, id: clientId } : merged;

    const [same] = copies.filter((copy) => copy.id === stored.id);
    for (const copy of copies) if (copy !== same || copy.ts !== stored.ts) this.remove(copy);
    if (same && same.ts === stored.ts) this.sorted[this.placeOf(same)] = stored;
    else this.sorted.splice(this.placeAfter(stored.ts), 0, stored);
    this.byId.set(stored.id, stored);
    for (const id of localMessageServerIds(stored)) this.idByServerId.set(id, stored.id);
    return { stored, hasReplaced: copies.some((copy) => copy.id !== stored.id) };
  }

  /** The copy under the message's own id comes first. */
  private copiesOf(message: LocalMessage): LocalMessage[] {
    const ids = new Set([message.id]);
    for (const serverId of localMessageServerIds(message))
      ids.add(this.idByServerId.get(serverId) ?? '');
    return [...ids].map((id) => this.byId.get(id)).filter((copy) => copy !== undefined);
  }

  remove(message: LocalMessage): void {
    this.byId.delete(message.id);
    this.sorted.splice(this.placeOf(message), 1);
  }

  private placeOf(message: LocalMessage): number {
    return this.sorted.lastIndexOf(message, this.placeAfter(message.ts) - 1);
  }

  /** Where the first later message is. */
  private placeAfter(ts: number): number {
    let start = 0;
    let end = this.sorted.length;
    while (start < end) {
      const middle = (start + end) >> 1;
      if ((this.sorted[middle]?.ts ?? 0) <= ts) start = middle + 1;
      else end = middle;
    }
    return start;
  }
}

const isFromSomeoneElse = (one: LocalMessage, other: LocalMessage): boolean =>
  Boolean(one.senderOvUserId && other.senderOvUserId) &&
  one.senderOvUserId !== other.senderOvUserId;
