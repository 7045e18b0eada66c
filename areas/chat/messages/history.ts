import { listGroupMessages, listGroupSystemEvents } from '@/areas/groups/groupService';
import type { ChatMessage, LocalMessage, MessageInput } from '@/areas/messages/records';
import { listMessages, listMessagesBefore } from '@/areas/messages/repositories/messagesRepository';
import { isWaiting } from '@/areas/messages/status';
import { singleFlight } from '@/base/async';
import { isoTime } from '@/base/fields';
import { hasOnlineAccess } from '@/server/access';
import type { ChatSession } from '../chat.types';
import { loadAllStored } from './loadAllStored';
import { messageOfRow } from './messageRows';
import { findLateQuotes } from './quotes';
import { filterTerminatedDirectMessageRows, receiveRows } from './receiveRows';
import { messageMatchesReference } from './reference';
import { refreshLists } from './refreshLists';
import { retryDecryption } from './retryDecryption';
import { showAndSave } from './showAndSave';
import { pageSize } from './shownMessages';
import { mapGroupSystemEvent } from './systemEvents';

/** A part of the conversation from the server, oldest first. */
interface Page {
  rows: MessageInput[];
  /** There are probably older ones. */
  isFull: boolean;
}

/** The newest messages, or those up to the given one. That one comes again, so that pages meet. */
async function fetchPage(chat: ChatSession, last?: MessageInput): Promise<Page> {
  const { isGroup, conversationId } = chat;
  const limit = last ? pageSize + 1 : pageSize;
  // Others may have been sent in the same millisecond.
  const before = last && Number(last.ts) + 1;
  if (isGroup) {
    const time = before ? isoTime(before) : null;
    const listed = (await listGroupMessages(conversationId, limit, time)) ?? [];
    const rows = listed.reverse().map((row) => messageOfRow({ ...row }));
    return { rows, isFull: rows.length === limit };
  }
  const listed = before
    ? await listMessagesBefore(conversationId, before, limit)
    : await listMessages(conversationId, limit);
  const rows = await filterTerminatedDirectMessageRows(chat, listed);
  return { rows, isFull: rows.length === limit };
}

/** The newest messages, and so many pages before them until there is one that the phone knows. */
async function fetchNewest(chat: ChatSession, maxPages: number): Promise<Page> {
  let { rows, isFull } = await fetchPage(chat);
  for (let pages = 1; isFull && pages < maxPages; pages++) {
    const [oldest] = rows;
    const time = Number(oldest?.ts);
    if (!oldest || chat.shown.knownSince(time) < time) break;
    const earlier = await fetchPage(chat, oldest);
    rows = [...earlier.rows.filter(({ id }) => id !== oldest.id), ...rows];
    isFull = earlier.isFull;
  }
  return { rows, isFull };
}

async function receivePage(
  chat: ChatSession,
  { rows, isFull }: Page,
  isCurrent: () => boolean,
): Promise<LocalMessage[]> {
  const { shown } = chat;
  const [start, end] = [Number(rows[0]?.ts), Number(rows.at(-1)?.ts)];
  if (!isFull) shown.noteComplete(end || 0);
  const knownFrom = shown.knownSince(end) > start ? start : undefined;
  return receiveRows(chat, rows, isCurrent, knownFrom);
}

/**
 * After a lost connection so much of what was missed is fetched at once, for the open list to have
 * no gap.
 */
const maxCatchUp = 3;

/** Fetches the newest messages. Returns those that are new on this phone. */
export async function resyncRecentMessages(
  chat: ChatSession,
  isCurrent: () => boolean,
): Promise<LocalMessage[]> {
  const { shown } = chat;
  // What arrives live before the newest page says nothing about what came before it.
  shown.followedTo = null;
  const [page] = await Promise.all([
    fetchNewest(chat, shown.isSynced ? maxCatchUp : 1),
    receiveSystemEvents(chat, isCurrent),
  ]);
  if (!isCurrent()) return [];
  const added = await receivePage(chat, page, isCurrent);
  if (!isCurrent()) return added;
  shown.followedTo = Number(page.rows.at(-1)?.ts ?? 0);
  // Older messages come back into the list when somebody scrolls, with what is missing before them.
  if (page.isFull) shown.unloadBefore(shown.knownSince(shown.followedTo));
  refreshLists(chat);
  return added;
}

/** Enough for what has usually happened since the last time; else so many more are asked for. */
const fewEvents = 10;
const maxEvents = 150;

/** Shows what has happened in a group, such as who has left. */
export async function receiveSystemEvents(
  chat: ChatSession,
  isCurrent: () => boolean,
): Promise<void> {
  if (!chat.isGroup) return;
  const { shown, conversationId } = chat;
  // Not worth failing for: the next sync fetches them again.
  const list = async (limit: number) => {
    const rows = await listGroupSystemEvents(conversationId, limit).catch(() => []);
    return (rows ?? []).map((row) => mapGroupSystemEvent(conversationId, row));
  };
  const isKnown = ({ id }: LocalMessage) => known.has(id);
  let events = await list(fewEvents);
  const loaded = shown.since(-Infinity);
  const known = new Set(loaded.map(({ id }) => id));
  if (events.length === fewEvents && !events.some(isKnown)) events = await list(maxEvents);
  if (!isCurrent()) return;
  // Older events are on the phone already, among the messages that aren't loaded yet.
  const oldest = loaded.find((message) => !isWaiting(message));
  const start = shown.isWhole ? -Infinity : (oldest?.ts ?? -Infinity);
  await showAndSave(
    chat,
    events.filter((event) => event.ts >= start && !isKnown(event)),
  );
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
    if (shown.extend(shown.isComplete() || !hasOnlineAccess())) {
      refreshLists(chat);
      await retryDecryption(chat, isOpen);
    } else if (hasOnlineAccess()) {
      const page = await fetchPage(chat, shown.oldestSent());
      if (!isOpen()) return;
      await receivePage(chat, page, isOpen);
      shown.loadFrom(Number(page.rows[0]?.ts ?? Infinity));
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
    const kept = shown.find(reference);
    if (kept) shown.extendTo(kept.ts);
    refreshLists(chat);
    if (isLoaded()) return true;
    ({ length } = shown.loaded());
    await loadOlderMessages(chat);
  } while (chat.isOpen() && shown.loaded().length > length);
  return false;
}
