import {
  conversationOfKey,
  listLocalMessageKeys,
  loadNewestMessages,
} from '@/areas/messages/localMessages';
import { loadPhoneAuthoritativeContacts } from '@/areas/people/contacts/contactRuntime';
import { changeRecords, type ListSession } from '../listSession';
import { counterpartOf, isGroup, messagesKeyOf } from '../records';
import {
  filterTerminatedConversationRows,
  repairCounterpartTerminationCutoffs,
} from './endedPeers';
import { listCache } from './listCache';
import { findLocalConversations } from './localConversations';
import { withLocalPreview } from './localPreviews';

const warn = (error: unknown) => console.warn('[Messages] local conversations load failed', error);

/** Loads the list from the phone alone. */
export async function readPhone(session: ListSession): Promise<void> {
  await hydrateConversationCache(session);
  await hydrateLocalConversations(session).catch(warn);
}

/** Loads the contacts, and the conversations as they were last shown. */
const hydrateConversationCache = (session: ListSession): Promise<void> =>
  changeRecords(session, async (records) => {
    const [contacts, cached] = await Promise.all([
      loadPhoneAuthoritativeContacts(session.owner),
      // Without a cache the list starts from the contacts and the phone's messages.
      readCache(session.owner).catch(() => []),
    ]);
    session.contacts = contacts;
    if (records.length) return records;
    session.cached = cached;
    return cached;
  });

/** Adds conversations that exist only as messages on this phone. */
const hydrateLocalConversations = (session: ListSession): Promise<void> =>
  changeRecords(session, async (records) => {
    const found = await findLocalConversations(session.owner, records);
    return found.length ? [...records, ...found] : records;
  });

/** Call it after a backup has changed which messages are on this phone. */
export const readRestored = (session: ListSession): Promise<void> =>
  changeRecords(session, async (records) => {
    const { owner } = session;
    const stored = new Set((await listLocalMessageKeys(owner)).map(conversationOfKey));
    const shown = new Set(records.map(messagesKeyOf));
    const restored = (await listCache.load(owner)).filter(
      (record) => !shown.has(messagesKeyOf(record)),
    );
    const left = [...records, ...restored].filter(
      (record) => !record.isLocal || stored.has(messagesKeyOf(record)),
    );
    const known = await Promise.all(left.map((record) => withLocalPreview(owner, record)));
    return [...known, ...(await findLocalConversations(owner, known))];
  }).catch(warn);

async function readCache(owner: string) {
  await repairCounterpartTerminationCutoffs(owner);
  return filterTerminatedConversationRows(owner, await listCache.load(owner));
}

/** Call it when contacts were added, removed or changed. */
export const readContacts = (session: ListSession): Promise<void> =>
  changeRecords(session, async (records) => {
    const before = session.contacts ?? [];
    session.contacts = await loadPhoneAuthoritativeContacts(session.owner);
    const ids = new Set(session.contacts.map(({ ovUserId }) => ovUserId));
    const gone = new Map(
      before.filter(({ ovUserId }) => !ids.has(ovUserId)).map((one) => [one.ovUserId, one]),
    );
    if (!gone.size) return records;
    // Removed contacts keep their name and picture in remaining conversations.
    return records.map((record) => {
      const contact = isGroup(record) ? null : gone.get(counterpartOf(session.owner, record));
      if (!contact) return record;
      return { ...record, contactName: contact.name, contactAvatar: contact.avatar };
    });
  });

/** Call it after messages of this conversation were read, written or deleted on this phone. */
export const readMessages = (session: ListSession, messagesKey: string): Promise<void> =>
  changeRecords(session, async (records) => {
    const record = records.find((one) => messagesKeyOf(one) === messagesKey);
    if (!record) return [...records, ...(await findLocalConversations(session.owner, records))];
    const { messages } = await loadNewestMessages(session.owner, messagesKey);
    if (record.isLocal && !messages.length) return records.filter((one) => one !== record);
    const readHere = { ...record, unread: {}, unreadCount: {} };
    const changed = await withLocalPreview(session.owner, readHere);
    return records.map((one) => (one === record ? changed : one));
  }).catch(warn);
