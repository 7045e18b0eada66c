import type { Conversation } from '@/areas/messages/repositories/conversationRecords';
import { type Fields, fieldsOf, firstText } from '@/base/fields';

/** A conversation from the server, or one that only this phone knows. */
export type ListedConversation = Conversation & {
  /**
   * The time of the last message according to the server. `lastTs` may be later, for a message that
   * only this phone has.
   */
  listedTs?: number;
  /**
   * Only this phone has the conversation: it is new or has ended. It disappears with its messages.
   */
  isLocal?: boolean;
  // For people who aren't contacts.
  contactName?: string;
  contactAvatar?: string;
};

export function isGroup(record: Fields): boolean {
  const groupFields = ['groupType', 'group_type', 'groupName', 'group_name'];
  return (
    record.isGroup === true || record.type === 'group' || firstText(record, ...groupFields) !== ''
  );
}

/** When the last message was edited, by its author's clock; 0 if it wasn't. */
export const lastEditOf = ({ metadata }: Fields): number =>
  Number(fieldsOf(metadata).lastEditedAt) || 0;

/** A name for a conversation's last message, which changes when it is edited or another one follows. */
export const lastMessageNameOf = (
  record: Pick<Conversation, 'id' | 'lastTs' | 'metadata'>,
): string => `${record.id} ${record.lastTs} ${lastEditOf(record)}`;

/** The other person in a direct conversation; "" if there is none. */
export function counterpartOf(owner: string, record: Fields): string {
  const people = Array.isArray(record.participants) ? record.participants : [];
  const other = people.map((id) => String(id ?? '').trim()).find((id) => id && id !== owner);
  return other || firstText(record, 'contactUid', 'contact_uid');
}

/** The reference under which the phone stores the conversation's messages. */
export const messagesKeyOf = (record: Fields): string =>
  isGroup(record)
    ? firstText(record, 'supabaseId', 'id', 'conversationId')
    : firstText(record, 'conversation_key', 'conversationId', 'id', 'supabaseId');

/** A flag may be `true`, a list of people in `mutedBy`, or an object by person. */
export function hasSet(owner: string, record: Fields, flag: 'muted' | 'archived'): boolean {
  const value = record[flag];
  const setBy = record[`${flag}By`];
  if (value === true || (Array.isArray(setBy) && setBy.includes(owner))) return true;
  return fieldsOf(value)[owner] === true;
}

export const unreadOf = (owner: string, { unread, unreadCount }: Fields): number =>
  Number(fieldsOf(unread)[owner] ?? fieldsOf(unreadCount)[owner]) || 0;
