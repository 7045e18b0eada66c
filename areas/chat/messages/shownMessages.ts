import { betweenStored, mergeCopies } from '@/areas/messages/mergeCopies';
import type { LocalMessage } from '@/areas/messages/records';
import type { ChatCipherText } from '@/base/crypto';

/** What only this engine keeps on a message. Nothing of it leaves the phone. */
export type LocalChatMessage = LocalMessage & {
  /** Between this message and the one before it there may be others that were never fetched. */
  gapBefore?: boolean;
  /** What the push will say, encrypted like the message; null once it has gone out. */
  encryptedPreview?: ChatCipherText | null;
  /** Names after an "@" that the group service still has to recognise. */
  mentionTokens?: string[];
};

export const pageSize = 40;

/**
 * The part of a conversation that is loaded: everything from some message on. It consists of what
 * the phone keeps and of what isn't stored yet, or can't be.
 */
export class ShownMessages {
  /** The server has been asked for the newest messages since the chat opened. */
  isSynced = false;
  /** The server has nothing older than what the phone keeps. */
  isComplete = false;
  /** All that the phone keeps is here, not only the newest of it. */
  isWhole = false;

  private saved: readonly LocalChatMessage[] = [];
  private readonly unsaved = new Map<string, LocalChatMessage>();
  private readonly drawn = new Map<
    string,
    { source: LocalChatMessage; message: LocalChatMessage }
  >();
  private start = -Infinity;

  /** What the phone keeps. The first time only the newest page of it is loaded. */
  setSaved(saved: readonly LocalChatMessage[], isWhole = true): void {
    if (!this.saved.length) this.start = saved.at(-pageSize)?.ts ?? -Infinity;
    this.saved = saved;
    this.isWhole = isWhole;
  }

  /** Shows a message before it is stored. */
  add(message: LocalChatMessage): void {
    this.unsaved.set(message.id, message);
  }

  /** The message is stored now, unless it has changed again since. */
  markSaved(message: LocalChatMessage): void {
    if (this.unsaved.get(message.id) === message) this.unsaved.delete(message.id);
  }

  /** Loads everything from a time on, and nothing before it. */
  startAt(time: number): void {
    this.start = time;
  }

  hasOlder(): boolean {
    return !this.isComplete || !this.isWhole || this.firstIndex(this.start) > 0;
  }

  /**
   * Loads another page of what the phone keeps. False when it has no more, or none that follows on,
   * unless gaps don't matter.
   */
  extend(crossesGaps = false): boolean {
    const isEnd = (index: number) => !crossesGaps && this.saved[index]?.gapBefore === true;
    const first = this.firstIndex(this.start);
    if (first <= 0 || isEnd(first)) return false;
    let next = first - 1;
    while (next > 0 && first - next < pageSize && !isEnd(next)) next -= 1;
    this.start = this.saved[next]?.ts ?? -Infinity;
    return true;
  }

  /** Leaves out what lies beyond a gap. */
  stopAtGap(): void {
    const newest = this.loaded().findLast(({ gapBefore }) => gapBefore);
    if (newest) this.start = newest.ts;
  }

  /** Loads pages until this time, as far as they follow on each other. */
  extendTo(time: number): void {
    while (this.start > time && this.extend());
  }

  /** The loaded messages, oldest first. */
  loaded(): LocalChatMessage[] {
    return this.since(this.start);
  }

  /** Everything from a time on, loaded or not. */
  since(time: number): LocalChatMessage[] {
    const messages = this.saved.slice(this.firstIndex(time));
    for (const message of this.unsaved.values()) {
      const copyIndex = messages.findLastIndex(({ id }) => id === message.id);
      const copy = messages[copyIndex];
      const shown = copy ? merged(copy, message) : message;
      if (copy?.ts === shown.ts) {
        messages[copyIndex] = shown;
        continue;
      }
      if (copy) messages.splice(copyIndex, 1);
      messages.splice(messages.findLastIndex(({ ts }) => ts <= shown.ts) + 1, 0, shown);
    }
    return messages;
  }

  /**
   * The message as it was drawn last, where it still looks the same: encrypting, storing and reading
   * make new copies of it, which are no reason to draw it again.
   */
  asDrawn(source: LocalChatMessage): LocalChatMessage {
    const before = this.drawn.get(source.id);
    if (before?.source === source) return before.message;
    const message = before && looksSame(before.message, source) ? before.message : source;
    this.drawn.set(source.id, { source, message });
    return message;
  }

  private firstIndex(time: number): number {
    let low = 0;
    let high = this.saved.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if ((this.saved[middle]?.ts ?? 0) < time) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}

/** How a message is encrypted, and the second names of its id. */
const unseen = new Set([
  'encryptedText',
  'encryptedPreview',
  'encryptionKeyVersion',
  'key_version',
  'client_message_id',
  'local_id',
]);
const looksOf = (message: LocalChatMessage) =>
  JSON.stringify(message, (name, value) => (unseen.has(name) ? undefined : value));

const looksSame = (one: LocalChatMessage, other: LocalChatMessage): boolean =>
  JSON.stringify(one) === JSON.stringify(other) || looksOf(one) === looksOf(other);

/** A failure that couldn't be stored has to show, although its status ranks lowest. */
function merged(copy: LocalChatMessage, message: LocalChatMessage): LocalChatMessage {
  const status = message.status === 'failed' ? { status: message.status } : {};
  return { ...(mergeCopies(copy, message, betweenStored) as LocalChatMessage), ...status };
}
