import type { Conversation } from '@/areas/messages/repositories/conversationRecords';
import { type Fields, fieldsOf, firstText } from '@/base/fields';

/** A conversation as the server lists it, or as this phone knows it from its own messages. */
export type ListedConversation = Conversation & {
  /**
   * The time of the last message that the server spoke of. The preview may be of a later one,
   * which only this phone has.
   */
  listedTs?: number;
  /** Only this phone has the conversation: it is new, or over. It goes with its messages. */
  isLocal?: boolean;
  // What the other person is called who is no contact.
  contactName?: string;
  contactAvatar?: string;
};

export function isGroup(record: Fields): boolean {
  const groupFields = ['groupType', 'group_type', 'groupName', 'group_name'];
  return (
    record.isGroup === true || record.type === 'group' || firstText(record, ...groupFields) !== ''
  );
}

/** The other person of a direct conversation; "" where it names nobody else. */
export function counterpartOf(owner: string, record: Fields): string {
  const people = Array.isArray(record.participants) ? record.participants : [];
  const other = people.map((id) => String(id ?? '').trim()).find((id) => id && id !== owner);
  return other || firstText(record, 'contactUid', 'contact_uid');
}

/** What the phone keeps the messages of the conversation under. */
export const messagesKeyOf = (record: Fields): string =>
  isGroup(record)
    ? firstText(record, 'supabaseId', 'id', 'conversationId')
    : firstText(record, 'conversation_key', 'conversationId', 'id', 'supabaseId');

/** A flag is set for whoever reads the record, or for those whom it names. */
export function hasSet(owner: string, record: Fields, flag: 'muted' | 'archived'): boolean {
  const value = record[flag];
  const setBy = record[`${flag}By`];
  if (value === true || (Array.isArray(setBy) && setBy.includes(owner))) return true;
  return fieldsOf(value)[owner] === true;
}

export const unreadOf = (owner: string, { unread, unreadCount }: Fields): number =>
  Number(fieldsOf(unread)[owner] ?? fieldsOf(unreadCount)[owner]) || 0;
