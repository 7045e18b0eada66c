import { createStore, type StoreApi } from 'zustand/vanilla';

import type { GroupInvitation } from '@/areas/groups/records';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { keyedQueue } from '@/base/async';
import { type ListState, nothingYet } from '@/base/list';
import { type ConversationListRow, keepSameRows, mergeRows } from './mergeRows';
import { filterTerminatedConversationRows } from './onPhone/endedPeers';
import { listCache } from './onPhone/listCache';
import type { ListedConversation } from './records';

/** It loads until the phone's own data is there. */
export interface ConversationListState extends ListState<ConversationListRow> {
  /** Open invitations to groups. */
  invitations: GroupInvitation[];
  /** The groups with news in a private discussion, by id. */
  privateNews: readonly string[];
}

/** The conversations that the server had, and the time of their latest change. */
export interface Listing {
  ids: ReadonlySet<string>;
  count: number;
  changedAt: number;
}

/** The data behind one account's list. */
export interface ListSession {
  readonly owner: string;
  readonly store: StoreApi<ConversationListState>;
  readonly enqueue: ReturnType<typeof keyedQueue>;
  /** Null until the phone's contacts are loaded. Nothing shows before that. */
  contacts: LocalContact[] | null;
  records: ListedConversation[];
  /** The records as saved for the next start. */
  cached: ListedConversation[];
  /** What the records have taken from the server so far. */
  listed: Listing | null;
  /** False once no screen shows the list: nothing is updated or saved then. */
  isFollowed: boolean;
}

/** The list's connection to the server, while online. */
export interface OnlineList {
  readonly session: ListSession;
  isOpen: boolean;
  /** Ids that have been looked up and needn't be again. */
  readonly asked: Set<string>;
  /** How often each last message could not be read. The keys come from `lastMessageNameOf`. */
  readonly failures: Map<string, number>;
}

export const createListSession = (owner: string): ListSession => ({
  owner,
  store: createStore(() => ({ ...nothingYet, invitations: [], privateNews: [] })),
  enqueue: keyedQueue(),
  contacts: null,
  records: [],
  cached: [],
  listed: null,
  isFollowed: false,
});

/** Updates the rows. True if any of them has changed. */
function rebuild({ owner, store, contacts, records, isFollowed }: ListSession): boolean {
  if (!contacts || !isFollowed) return false;
  const { rows: before, status } = store.getState();
  const rows = keepSameRows(before, mergeRows(owner, { contacts, records }));
  if (rows !== before || status !== 'ready') {
    store.setState({ rows, status: 'ready', problem: '' });
  }
  return rows !== before;
}

/** Changes run one after another, each on the result of the one before. */
export function changeRecords(
  session: ListSession,
  change: (records: ListedConversation[]) => Promise<ListedConversation[]>,
): Promise<void> {
  const { owner, enqueue } = session;
  return enqueue('records', async () => {
    const changed = await change(session.records);
    const records = await filterTerminatedConversationRows(owner, changed);
    if (!session.isFollowed) return;
    session.records = records;
    if (!rebuild(session) || records === session.cached) return;
    session.cached = records;
    // Without the cache, the next start just begins with older rows.
    await listCache.change(owner, () => records).catch(() => {});
  });
}
