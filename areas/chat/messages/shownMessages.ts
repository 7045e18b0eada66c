import { mergeCopies, storedCopyRules } from '@/areas/messages/mergeCopies';
import type { LocalMessage } from '@/areas/messages/records';
import type { ChatCipherText } from '@/base/crypto';

/** A message with what only the chat engine adds. None of it leaves the phone. */
export type LocalChatMessage = LocalMessage & {
  /** Messages may be missing between this one and the one before it. */
  gapBefore?: boolean;
  /** The push's preview, encrypted like the message; null once the push was sent. */
  encryptedPreview?: ChatCipherText | null;
  /** Mentions ("@name") that the server has yet to resolve. */
  mentionTokens?: string[];
};

export const pageSize = 40;

/**
 * The loaded part of a conversation: everything from some message on, both saved messages and those
 * that aren't saved yet or can't be.
 */
export class ShownMessages {
  /** The server has been asked for the newest messages since the chat opened. */
  isSynced = false;
  /** The server has nothing older than the phone. */
  isComplete = false;
  /** `saved` has all of the phone's messages, not only the newest. */
  isWhole = false;

  private saved: readonly LocalChatMessage[] = [];
  private readonly unsaved = new Map<string, LocalChatMessage>();
  private readonly drawn = new Map<
    string,
    { source: LocalChatMessage; message: LocalChatMessage }
  >();
  private start = -Infinity;

  /** Replaces the saved messages. The first time, only the newest page counts as loaded. */
  setSaved(saved: readonly LocalChatMessage[], isWhole = true): void {
    if (!this.saved.length) this.start = saved.at(-pageSize)?.ts ?? -Infinity;
    this.saved = saved;
    this.isWhole = isWhole;
  }

  /** Adds a message that isn't saved yet. */
  add(message: LocalChatMessage): void {
    this.unsaved.set(message.id, message);
  }

  /** Does nothing if the message has changed since it was saved. */
  markSaved(message: LocalChatMessage): void {
    if (this.unsaved.get(message.id) === message) this.unsaved.delete(message.id);
  }

  startAt(time: number): void {
    this.start = time;
  }

  hasOlder(): boolean {
    return !this.isComplete || !this.isWhole || this.firstIndex(this.start) > 0;
  }

  /**
   * Loads another page of saved messages. False at the oldest one or, unless `crossesGaps`, at a
   * gap.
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
  loaded(): LocalChatMessage[] {
    return this.since(this.start);
  }

  /** All messages since a time, loaded or not. */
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
   * Returns the object that was drawn last if it still looks the same. Encrypting and saving make
   * new copies of a message, which need no redraw.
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

/** Fields that change nothing on screen. */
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

/** A failure has to show even if it couldn't be saved, although its status ranks lowest. */
function merged(copy: LocalChatMessage, message: LocalChatMessage): LocalChatMessage {
  const status = message.status === 'failed' ? { status: message.status } : {};
  return { ...(mergeCopies(copy, message, storedCopyRules) as LocalChatMessage), ...status };
}
