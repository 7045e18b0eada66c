import { listGroupMessages, listGroupSystemEvents } from '@/areas/groups/groupService';
import { openLocalMessages } from '@/areas/messages/localMessages';
import type { ChatMessage, LocalMessage, MessageInput } from '@/areas/messages/records';
import { listMessages, listMessagesBefore } from '@/areas/messages/repositories/messagesRepository';
import { singleFlight } from '@/base/async';
import { hasOnlineAccess } from '@/server/access';
import type { ChatSession } from '../chat.types';
import { messageOfRow } from './messageRows';
import { findLateQuotes, messageMatchesReference } from './quotes';
import { copiesOf, filterTerminatedDirectMessageRows, receiveRows } from './receiveRows';
import { refreshLists } from './refreshLists';
import { retryDecryption } from './retryDecryption';
import { showAndSave } from './showAndSave';
import { pageSize } from './shownMessages';
import { mapGroupSystemEvent } from './systemEvents';

/** A page of messages from the server, oldest first: the newest, or those before a time. */
async function fetchPage(chat: ChatSession, before?: number): Promise<MessageInput[]> {
  const { isGroup, conversationId } = chat;
  if (isGroup) {
    const limit = before && new Date(before).toISOString();
    const rows = (await listGroupMessages(conversationId, pageSize, limit || null)) ?? [];
    return rows.reverse().map((row) => messageOfRow({ ...row }));
  }
  const rows = before
    ? await listMessagesBefore(conversationId, before, pageSize)
    : await listMessages(conversationId, pageSize);
  return filterTerminatedDirectMessageRows(chat, rows);
}

/** A full page probably has older messages before it. */
const isFull = ({ length }: MessageInput[]) => length > 0 && length % pageSize === 0;

/**
 * Whether the page overlaps with the phone's messages. An own message alone proves nothing: it may
 * have been written while others were missed.
 */
function reachesKnown(chat: ChatSession, page: MessageInput[]): boolean {
  const copies = copiesOf(chat, page);
  const isKnown = ({ id }: MessageInput) => copies.has(String(id));
  return page.every(isKnown) || page.some((row) => row.sender !== chat.me && isKnown(row));
}

/**
 * Adds a page. If it doesn't reach the phone's earlier messages, a gap is marked, which is filled
 * when somebody scrolls there.
 */
async function receivePage(
  chat: ChatSession,
  page: MessageInput[],
  isCurrent: () => boolean,
): Promise<LocalMessage[]> {
  const { shown } = chat;
  const hadMessages = shown.since(-Infinity).length > 0;
  const leavesGap = isFull(page) && hadMessages && !reachesKnown(chat, page);
  const added = await receiveRows(chat, page, isCurrent);
  if (!isCurrent()) return [];
  const [oldest] = shown.since(Number(page[0]?.ts));
  if (!isFull(page)) shown.isComplete = true;
  if (leavesGap && oldest) {
    shown.startAt(oldest.ts);
    await showAndSave(chat, [{ ...oldest, gapBefore: true }]);
  }
  refreshLists(chat);
  return added;
}

/**
 * How many missed messages are fetched at once after a lost connection, so that the open list has
 * no gap.
 */
const maxCatchUp = 3 * pageSize;

async function withMissed(chat: ChatSession, page: MessageInput[]): Promise<MessageInput[]> {
  if (!isFull(page) || page.length >= maxCatchUp || reachesKnown(chat, page)) return page;
  const earlier = await fetchPage(chat, Number(page[0]?.ts));
  return earlier.length ? withMissed(chat, [...earlier, ...page]) : page;
}

/** Fetches the newest messages. Returns those that are new on this phone. */
export async function resyncRecentMessages(
  chat: ChatSession,
  isCurrent: () => boolean,
): Promise<LocalMessage[]> {
  const [newest] = await Promise.all([fetchPage(chat), receiveSystemEvents(chat, isCurrent)]);
  chat.shown.stopAtGap();
  const page = chat.shown.isSynced ? await withMissed(chat, newest) : newest;
  return isCurrent() ? receivePage(chat, page, isCurrent) : [];
}

const maxEvents = 150;

async function receiveSystemEvents(chat: ChatSession, isCurrent: () => boolean): Promise<void> {
  if (!chat.isGroup) return;
  // Not worth failing for: the next sync fetches them again.
  const rows = await listGroupSystemEvents(chat.conversationId, maxEvents).catch(() => []);
  if (!isCurrent()) return;
  const { shown, conversationId } = chat;
  const loaded = shown.since(-Infinity);
  const known = new Set(loaded.map(({ id }) => id));
  // Older events are on the phone already, among the messages that aren't loaded yet.
  const start = shown.isWhole ? -Infinity : (loaded[0]?.ts ?? -Infinity);
  const events = (rows ?? []).map((row) => mapGroupSystemEvent(conversationId, row));
  await showAndSave(
    chat,
    events.filter(({ id, ts }) => ts >= start && !known.has(id)),
  );
}

/** Loads all of the phone's messages, if only the newest ones are loaded so far. */
export async function loadAllStored({ me, conversationId, shown }: ChatSession): Promise<void> {
  if (!shown.isWhole) shown.setStored(await openLocalMessages(me, conversationId));
}

const loads = new WeakMap<ChatSession, () => Promise<void>>();

/** Call it when the list comes near its oldest end; calls during a load share it. */
export function loadOlderMessages(chat: ChatSession): Promise<void> {
  const load = loads.get(chat) ?? singleFlight(() => loadOlder(chat));
  loads.set(chat, load);
  return load();
}

async function loadOlder(chat: ChatSession): Promise<void> {
  const { shown } = chat;
  if (!shown.hasOlder()) return;
  const isOpen = () => chat.isOpen();
  try {
    await loadAllStored(chat);
    // Offline, older messages from beyond a gap are better than none.
    if (shown.extend(!hasOnlineAccess())) {
      refreshLists(chat);
      await retryDecryption(chat, isOpen);
    } else if (hasOnlineAccess()) {
      const oldest = shown.loaded().find(({ type }) => type !== 'system');
      const page = await fetchPage(chat, oldest?.ts);
      if (!isOpen()) return;
      if (oldest?.gapBefore) await showAndSave(chat, [{ ...oldest, gapBefore: false }]);
      await receivePage(chat, page, isOpen);
      if (page[0]) shown.startAt(Math.min(Number(page[0].ts), oldest?.ts ?? Infinity));
      refreshLists(chat);
    }
    await findLateQuotes(chat, shown.loaded());
  } catch (error) {
    console.warn('[ChatView] older messages could not be loaded', error);
  }
}

/** Loads older messages until this one is among them. False when it can't be found. */
export async function loadUntilMessage(chat: ChatSession, reference: string): Promise<boolean> {
  const { shown, store } = chat;
  const isWanted = (message: ChatMessage) => messageMatchesReference(message, reference);
  const isLoaded = () => store.getState().messages.some(isWanted);
  if (isLoaded()) return true;
  let length: number;
  await loadAllStored(chat);
  do {
    const kept = shown.since(-Infinity).find(isWanted);
    if (kept) shown.extendTo(kept.ts);
    refreshLists(chat);
    if (isLoaded()) return true;
    ({ length } = shown.loaded());
    await loadOlderMessages(chat);
  } while (chat.isOpen() && shown.loaded().length > length);
  return false;
}
