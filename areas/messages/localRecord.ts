import { type Fields, fieldsOf, firstOf, firstText, timeOf } from '@/base/fields';
import type { LocalMessage, MessageInput } from './records';

const clientIdNames = ['clientMessageId', 'client_message_id', 'localId', 'local_id'];
const otherIdNames = ['id', 'serverId', 'supabaseId'];
const timeNames = ['ts', 'createdAt', 'created_at', 'sentAt', 'sent_at'];

/**
 * A message as the phone stores it, or null without an id. Its id is the one that the sending phone
 * gave it, so that all copies have the same. Returns the same object if it is already so.
 */
export function normalizeLocalMessage(
  conversation: string,
  message: MessageInput | LocalMessage,
): LocalMessage | null {
  const fields = fieldsOf(message);
  const clientId =
    firstText(fields, ...clientIdNames) ||
    firstText(fieldsOf(fields.metadata), 'local_id', 'client_message_id');
  const id = clientId || firstText(fields, ...otherIdNames);
  if (!conversation || !id) return null;

  const time = timeOf(firstOf(fields, ...timeNames));
  const normal: Fields = {
    id,
    conversationId: conversation,
    senderOvUserId: firstText(fields, 'senderOvUserId', 'sender_user_id') || undefined,
    receiverOvUserId: firstText(fields, 'receiverOvUserId', 'receiver_user_id') || undefined,
    ts: Number.isFinite(time) ? time : Date.now(),
  };
  for (const name of clientIdNames) normal[name] = clientId || undefined;
  const isNormal = Object.keys(normal).every((name) => normal[name] === fields[name]);
  return (isNormal ? message : { ...fields, ...normal }) as LocalMessage;
}

/**
 * Sorts messages oldest first. Those of the same millisecond follow their ids, which are the same on all phones: by
 * their arrival they would stand in another order on each.
 */
export const byTime = (one: LocalMessage, other: LocalMessage): number =>
  one.ts - other.ts || (one.id < other.id ? -1 : Number(one.id > other.id));

export const toLocalMessages = (
  conversation: string,
  messages: readonly MessageInput[],
): LocalMessage[] =>
  messages
    .map((message) => normalizeLocalMessage(conversation, message))
    .filter((message) => message !== null);

/** Identifies a conversation among those of all accounts on this phone. */
export const localKeyOf = (owner: string, conversation: string): string =>
  `${owner}:${conversation}`;

/** For copies that don't have the sending phone's id. */
export function localMessageServerIds(message: LocalMessage): string[] {
  const { supabaseId, serverId, server_id, id }: Fields = message;
  const metadata = fieldsOf(message.metadata);
  return [supabaseId, serverId, server_id, metadata.server_id, metadata.supabaseId, id]
    .map((value) => String(value ?? '').trim())
    .filter(Boolean);
}
