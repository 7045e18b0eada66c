import { listGroupMessages, listGroupSystemEvents } from '../../groups/groupService';
import { loadLocalMessages } from '../../messages/localMessages';
import type { MessageInput } from '../../messages/records';
import { hasOnlineAccess } from '../../session/access';
import { listMessages, listMessagesBefore } from '../../supabase/repositories/messagesRepository';
import type { ChatSession } from '../chat.types';
import { keepMessages } from './keepMessages';
import { messageOfRow } from './messageRows';
import { findLateQuotes, messageMatchesReference } from './quotes';
import { readAgain } from './readAgain';
import { refreshLists } from './refreshLists';
import { type KeptMessage, pageSize } from './shownMessages';
import { mapGroupSystemEvent } from './systemEvents';
import { takeRows } from './takeRows';

/** A page of what the services have, the oldest first: the newest, or those before a time. */
async function fetchPage(chat: ChatSession, before?: number): Promise<MessageInput[]> {
  const { isGroup, conversationId } = chat;
  if (isGroup) {
    const limit = before && new Date(before).toISOString();
    const rows = (await listGroupMessages(conversationId, pageSize, limit || null)) ?? [];
    return rows.reverse().map((row) => messageOfRow({ ...row }));
  }
  return before
    ? listMessagesBefore(conversationId, before, pageSize)
    : listMessages(conversationId, pageSize);
}

/**
 * Takes in a page. Where it doesn't reach what the phone had before, the messages between the two
 * are fetched only when somebody looks for them.
 */
async function takePage(
  chat: ChatSession,
  page: MessageInput[],
  isCurrent: () => boolean,
): Promise<KeptMessage[]> {
  const { shown } = chat;
  const hadMessages = shown.since(-Infinity).length > 0;
  const { added, meetsKnown } = await takeRows(chat, page, isCurrent);
  if (!isCurrent()) return [];
  if (page.length < pageSize) {
    shown.isComplete = true;
    refreshLists(chat);
  } else if (hadMessages && !meetsKnown) {
    const [oldest] = shown.since(Number(page[0]?.ts));
    if (oldest) {
      shown.startAt(oldest.ts);
      await keepMessages(chat, [{ ...oldest, gapBefore: true }]);
    }
  }
  return added;
}

/** Brings the phone up to date with the newest messages. Returns those that are new here. */
export async function syncRecentMessages(
  chat: ChatSession,
  isCurrent: () => boolean,
): Promise<KeptMessage[]> {
  const [page] = await Promise.all([fetchPage(chat), takeSystemEvents(chat, isCurrent)]);
  return isCurrent() ? takePage(chat, page, isCurrent) : [];
}

const mostEvents = 150;

async function takeSystemEvents(chat: ChatSession, isCurrent: () => boolean): Promise<void> {
  if (!chat.isGroup) return;
  // The messages matter more: without the events the next look shows them.
  const rows = await listGroupSystemEvents(chat.conversationId, mostEvents).catch(() => []);
  if (!isCurrent()) return;
  const { shown, conversationId } = chat;
  const loaded = shown.since(-Infinity);
  const known = new Set(loaded.map(({ id }) => id));
  // What is older than the loaded messages was stored with them.
  const start = shown.isWhole ? -Infinity : (loaded[0]?.ts ?? -Infinity);
  const events = (rows ?? []).map((row) => mapGroupSystemEvent(conversationId, row));
  await keepMessages(
    chat,
    events.filter(({ id, ts }) => ts >= start && !known.has(id)),
  );
}

/** Takes in all that the phone keeps, where only the newest of it was needed so far. */
export async function loadWhole({ me, conversationId, shown }: ChatSession): Promise<void> {
  if (!shown.isWhole) shown.takeStored(await loadLocalMessages(me, conversationId));
}

/** Call it when the list comes near its oldest end. Calls during a load do nothing. */
export async function loadOlderMessages(chat: ChatSession): Promise<void> {
  const { shown, store } = chat;
  const { loadingOlder, hasOlderMessages } = store.getState();
  if (loadingOlder || !hasOlderMessages) return;
  const isOpen = () => chat.isOpen();
  store.setState({ loadingOlder: true });
  try {
    await loadWhole(chat);
    if (shown.extend()) {
      refreshLists(chat);
      await readAgain(chat, isOpen);
    } else if (hasOnlineAccess()) {
      const oldest = shown.loaded().find(({ type }) => type !== 'system');
      const page = await fetchPage(chat, oldest?.ts);
      if (!isOpen()) return;
      if (oldest?.gapBefore) await keepMessages(chat, [{ ...oldest, gapBefore: false }]);
      await takePage(chat, page, isOpen);
      if (page[0]) shown.startAt(Math.min(Number(page[0].ts), oldest?.ts ?? Infinity));
      refreshLists(chat);
    }
    await findLateQuotes(chat, shown.loaded());
  } catch (error) {
    console.warn('[ChatView] older messages could not be loaded', error);
  } finally {
    store.setState({ loadingOlder: false });
  }
}

/** Loads older messages until this one is there. False when it can't be found. */
export async function loadUntilMessage(chat: ChatSession, reference: string): Promise<boolean> {
  const { store } = chat;
  const isLoaded = () =>
    store.getState().messages.some((message) => messageMatchesReference(message, reference));
  while (!isLoaded()) {
    const { length } = store.getState().messages;
    await loadOlderMessages(chat);
    if (!chat.isOpen() || store.getState().messages.length === length) return isLoaded();
  }
  return true;
}
