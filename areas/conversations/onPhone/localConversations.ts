/*
 * Turns messages stored on this phone into conversation records where the given list has none.
 * findLocalConversations compares the stored keys with the records, then reads the messages of
 * each unknown conversation, whose end gives the preview and time. There groups and direct
 * conversations part ways: a group is named after its writers, while a direct one is left out
 * unless another person is found in its messages. The resulting records are marked isLocal.
 */
import { isGroupReference } from '@/areas/messages/directConversationKey';
import {
  conversationOfKey,
  listLocalMessageKeys,
  loadLocalMessages,
} from '@/areas/messages/localMessages';
import type { LocalMessage } from '@/areas/messages/records';
import { denormalizeConversation } from '@/areas/messages/repositories/conversationRecords';
import { resolveContactIdentity } from '@/areas/people/contacts/contactIdentity';
import { firstText } from '@/base/fields';
import { hasOnlineAccess, isCanonicalUserId } from '@/server/access';
import { type ListedConversation, messagesKeyOf } from '../records';
import { localGroup } from './groupNames';
import { endOf, senderOf } from './localPreviews';

/** Conversations that have messages on this phone but no record, such as groups that one has left. */
export async function findLocalConversations(
  owner: string,
  records: readonly ListedConversation[],
): Promise<ListedConversation[]> {
  const known = new Set(records.map(messagesKeyOf));
  const keys = await listLocalMessageKeys(owner);
  const unknown = keys.map(conversationOfKey).filter((id) => id && !known.has(id));
  const found: ListedConversation[] = [];
  for (const id of unknown) {
    const record = await readConversation(owner, id);
    if (record) found.push(record);
  }
  return found;
}

async function readConversation(owner: string, id: string): Promise<ListedConversation | null> {
  const messages = await loadLocalMessages(owner, id);
  if (isGroupReference(id)) return groupOf(owner, id, messages);
  const end = endOf(owner, messages, false);
  const writtenTo = messages.flatMap((message) => [
    senderOf(message),
    firstText(message, 'receiverOvUserId', 'receiverUid', 'receiver_uid'),
  ]);
  // The first person other than the owner counts, as sender or as receiver, so a conversation that
  // was never answered is found too.
  const counterpart = writtenTo.find((person) => person && person !== owner);
  if (!end || !counterpart) return null;
  // A newer id goes into the participants alone. The key stays the one under which the messages
  // are stored, and the name is still looked up by the id that the messages use.
  const participants = [owner, await currentIdOf(owner, counterpart)];
  return {
    ...denormalizeConversation({ conversation_key: id, participants }),
    lastMessage: end.lastMessage,
    lastTs: end.lastTs,
    contactName: nameOf(messages, counterpart),
    isLocal: true,
  };
}

/** The messages don't say what the group was called, but who wrote in it. */
function groupOf(
  owner: string,
  id: string,
  messages: readonly LocalMessage[],
): ListedConversation | null {
  const end = endOf(owner, messages, true);
  if (!end) return null;
  const others = messages.filter(
    (message) => message.type !== 'system' && senderOf(message) !== owner,
  );
  // Writers Ann, Bob, Ann, Eve, Dan give 'Ann, Bob, Eve': a name counts once, in order of first
  // appearance, and three are used at most.
  const names = [...new Set(others.map(({ senderName }) => senderName).filter(Boolean))];
  return {
    ...localGroup(id, names.slice(0, 3).join(', ')),
    lastMessage: end.lastMessage,
    lastTs: end.lastTs,
  };
}

const nameOf = (messages: readonly LocalMessage[], person: string) =>
  messages.findLast((message) => senderOf(message) === person)?.senderName;

/** Old messages may use legacy user ids. */
async function currentIdOf(owner: string, id: string): Promise<string> {
  // Canonical ids need no lookup. Without online access the old id is kept, as it is when the
  // lookup fails or finds nobody, so that the conversation is still listed.
  if (isCanonicalUserId(id) || !hasOnlineAccess()) return id;
  try {
    return (await resolveContactIdentity(owner, { legacyUid: id, phone: '' }))?.ovUserId ?? id;
  } catch (error) {
    console.warn('[Messages] legacy conversation participant resolution failed', error);
    return id;
  }
}
