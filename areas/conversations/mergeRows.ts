/*
 * Builds the rows of the conversation list from a person's contacts and conversation records, and
 * compares a new list with the one before it. mergeRows first makes rows for the contacts, then
 * lets a record's row take the place of the contact's row with the same identity, and sorts last.
 * keepSameRows works on two finished lists and pairs their rows by that identity too.
 */
import type { ChatConversation } from '@/areas/chat';
import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { fieldsOf, firstText } from '@/base/fields';
import { counterpartOf, hasSet, isGroup, type ListedConversation, unreadOf } from './records';

/** A group, or a person with or without a conversation. Opening a chat takes such a row. */
export interface ConversationListRow extends ChatConversation {
  name: string;
  phone: string;
  avatar: string | null;
  lastMessage: string;
  /** In milliseconds; 0 without a message. */
  lastTs: number;
  muted?: boolean;
  archived?: boolean;
}

interface ListSources {
  contacts: readonly LocalContact[];
  records: readonly ListedConversation[];
}

/** Unique within a list. */
export const identityOf = (row: Pick<ChatConversation, 'isGroup' | 'uid' | 'ovUserId'>): string =>
  (row.isGroup ? row.uid : row.ovUserId) ?? '';

/** Sorted by latest activity. Contacts without a conversation follow in their own order. */
export function mergeRows(
  owner: string,
  { contacts, records }: ListSources,
): ConversationListRow[] {
  const contactById = new Map(contacts.map((contact) => [contact.ovUserId, contact]));
  // A Map keeps the place of a key that is set again, so a record's row replaces a contact's row
  // without moving it, and the stable sort leaves contacts without messages in their order.
  const rows = new Map(contacts.map((contact) => [contact.ovUserId, contactRow(contact)]));
  for (const record of records) {
    const id = isGroup(record) ? '' : counterpartOf(owner, record);
    const row = isGroup(record) ? groupRow(record) : directRow(id, contactById.get(id), record);
    // If two records have the same identity, the later one wins. A record whose other person can't
    // be told lands under '' and is removed below.
    rows.set(identityOf(row), Object.assign(row, activityOf(owner, record)));
  }
  // Contacts without an id can't be written to.
  rows.delete('');
  return [...rows.values()].sort((one, other) => other.lastTs - one.lastTs);
}

const contactRow = ({ ovUserId, name, phone, avatar }: LocalContact): ConversationListRow => ({
  ovUserId,
  name,
  phone,
  avatar,
  lastMessage: '',
  lastTs: 0,
});

/**
 * Missing values become '' and 0 here, as an undefined lastTs would turn the sort's subtraction
 * into NaN.
 */
const activityOf = (owner: string, record: ListedConversation) => ({
  lastMessage: record.lastMessage || '',
  lastTs: record.lastTs || 0,
  unreadCount: unreadOf(owner, record),
  muted: hasSet(owner, record, 'muted'),
  archived: hasSet(owner, record, 'archived'),
});

function groupRow(record: ListedConversation) {
  const groupName = firstText(record, 'groupName', 'group_name', 'title');
  const groupAvatar = firstText(record, 'groupAvatar');
  return {
    uid: firstText(record, 'supabaseId', 'id', 'conversationId'),
    isGroup: true,
    name: groupName || 'Unnamed group',
    phone: 'Group chat',
    avatar: groupAvatar || null,
    groupName,
    groupAvatar,
  };
}

function directRow(
  ovUserId: string,
  contact: LocalContact | undefined,
  record: ListedConversation,
) {
  const metadata = fieldsOf(record.metadata);
  // A vuz takes the place of the contact's phone: with 'VUZ-7' the row shows that and not '+ann'.
  // The authority 'command_center' without a vuz doesn't make a row official.
  const vuz = firstText(metadata, 'vuz');
  const authority = firstText(metadata, 'authority');
  return {
    ovUserId,
    isGroup: false,
    name: firstText(record, 'title') || contact?.name || record.contactName || 'Contact',
    phone: vuz || contact?.phone || '',
    avatar: (contact ? contact.avatar : record.contactAvatar) || null,
    groupName: '',
    groupAvatar: '',
    authority,
    vuz,
    isOfficialVuz: authority === 'command_center' && vuz !== '',
    conversationMetadata: metadata,
  };
}

/**
 * Reuses the old object of each unchanged row, and the old list if no row has changed, so that only
 * changes are drawn.
 */
export function keepSameRows(
  before: readonly ConversationListRow[],
  after: readonly ConversationListRow[],
): readonly ConversationListRow[] {
  const oldRows = new Map(before.map((row) => [identityOf(row), row]));
  const rows = after.map((row) => {
    const old = oldRows.get(identityOf(row));
    return old && isSameRow(old, row) ? old : row;
  });
  // The lengths must be compared too: if the last row of [ann, bob] goes, [ann] alone would pass
  // the check by position. A mere change of order gives a new list of old objects.
  const isSameList = rows.length === before.length && rows.every((row, i) => row === before[i]);
  return isSameList ? before : rows;
}

function isSameRow(one: ConversationListRow, other: ConversationListRow): boolean {
  // Counting the fields catches a contact that gets its first conversation: its row has 6 fields
  // before and 16 after. Metadata is compared as text, since fresh records bring new objects; keys
  // in another order count as a change.
  const names = Object.keys(one) as (keyof ConversationListRow)[];
  return (
    names.length === Object.keys(other).length &&
    names.every((name) => one[name] === other[name] || name === 'conversationMetadata') &&
    JSON.stringify(one.conversationMetadata) === JSON.stringify(other.conversationMetadata)
  );
}
