import { createStore, type StoreApi } from 'zustand/vanilla';

import type { GroupInvitation } from '@/areas/groups/records';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { keyedQueue } from '@/base/async';
import { type ConversationListRow, keepSameRows, mergeRows } from './mergeRows';
import { filterTerminatedConversationRows } from './onPhone/endedPeers';
import { listCache } from './onPhone/listCache';
import type { ListedConversation } from './records';

export interface ConversationListState {
  rows: ConversationListRow[];
  /** Until what the phone knows is there. */
  isLoading: boolean;
  /** Groups that await the person's answer. */
  invitations: GroupInvitation[];
}

/** What is known of one account's conversations. */
export interface ListSession {
  readonly owner: string;
  readonly store: StoreApi<ConversationListState>;
  readonly enqueue: ReturnType<typeof keyedQueue>;
  /** Null until the phone's own list is read. Nothing shows before that. */
  contacts: LocalContact[] | null;
  records: ListedConversation[];
  /** The records that the next start begins with. */
  cached: ListedConversation[];
  /** Somebody sees the list. Afterwards nothing more is shown or stored. */
  isFollowed: boolean;
}

/** The session's line to the server, for as long as there is one. */
export interface OnlineList {
  readonly session: ListSession;
  isOpen: boolean;
  /** What was asked for once and needs no second question. */
  readonly asked: Set<string>;
}

export const createListSession = (owner: string): ListSession => ({
  owner,
  store: createStore(() => ({ rows: [], isLoading: true, invitations: [] })),
  enqueue: keyedQueue(),
  contacts: null,
  records: [],
  cached: [],
  isFollowed: false,
});

/** Shows what is known now. Returns whether anything looks different. */
function rebuild({ owner, store, contacts, records, isFollowed }: ListSession): boolean {
  if (!contacts || !isFollowed) return false;
  const { rows: before, isLoading } = store.getState();
  const rows = keepSameRows(before, mergeRows(owner, { contacts, records }));
  if (rows !== before || isLoading) store.setState({ rows, isLoading: false });
  return rows !== before;
}

/** Changes the records of that moment, one change after another. */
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
    // A cache that can't be written only makes the next start look older.
    await listCache.change(owner, () => records).catch(() => {});
  });
}
