/*
 * Finds out whom a conversation on this phone is with, and deletes it if that is one given person
 * besides the owner. Stored messages go first, then the records in the cached list; both steps
 * collect ids and let isOnly decide. A conversation whose key names no pair is judged by the
 * people found in its messages.
 */
import { deleteLocalChat } from '@/areas/chat/messages/deleteLocalChat';
import { directPairOf, isGroupReference } from '@/areas/messages/directConversationKey';
import {
  conversationOfKey,
  listLocalMessageKeys,
  loadStoredMessages,
} from '@/areas/messages/localMessages';
import { type Fields, fieldsOf, isFields } from '@/base/fields';
import { isGroup } from '../records';
import { listCache } from './listCache';

const messageParties = [
  'senderOvUserId',
  'sender_user_id',
  'senderUid',
  'sender_uid',
  'sender',
  'receiverOvUserId',
  'receiver_user_id',
  'receiverUid',
  'receiver_uid',
];

const conversationParties = [
  'participants',
  'peerUid',
  'peer_uid',
  'contactUid',
  'contact_uid',
  'otherUserId',
  'other_user_id',
  'participantUid',
  'participant_uid',
  'participantUids',
  'participant_uids',
  'members',
  'memberUids',
];

/** Deletes the direct conversations with one person from this phone. Groups stay. */
export async function deleteConversationsWith(owner: string, peer: string): Promise<void> {
  // Messages left behind could be listed again as a conversation without a record, so they go
  // before the record. If deleting them fails, the error reaches the caller and the list stays as
  // it is.
  await deleteMessages(owner, peer);
  await listCache
    .change(owner, (records) =>
      records.filter(
        (record) => isGroup(record) || !isOnly(peer, owner, idsOf(record, conversationParties)),
      ),
    )
    .catch(() => {});
}

async function deleteMessages(owner: string, peer: string): Promise<void> {
  // If the keys can't be read, no messages are deleted, but the list is still changed.
  const keys = await listLocalMessageKeys(owner).catch((): string[] => []);
  for (const conversation of keys.map(conversationOfKey)) {
    // Groups stay, even if only these two have written there.
    if (!conversation || isGroupReference(conversation)) continue;
    // Older ones are not named after their two people. Unreadable ones of these stay.
    const parties = directPairOf(conversation) ?? (await partiesIn(owner, conversation));
    if (isOnly(peer, owner, parties)) await deleteLocalChat(owner, conversation);
  }
}

async function partiesIn(owner: string, conversation: string): Promise<string[]> {
  const messages = await loadStoredMessages(owner, conversation).catch(() => []);
  return messages.flatMap((message) => idsOf(message, messageParties));
}

/** A field may hold one person or several, as ids or as objects. */
function idsOf(fields: Fields, names: string[]): string[] {
  // flatMap also opens arrays, so participants ['me', { uid: 'bob' }] gives 'me' and 'bob'. Absent
  // fields turn into empty strings and are dropped.
  return names
    .flatMap((name) => fields[name])
    .map((person) => {
      const { ovUserId, user_id, uid, id } = fieldsOf(person);
      return String((isFields(person) ? ovUserId || user_id || uid || id : person) || '').trim();
    })
    .filter(Boolean);
}

function isOnly(peer: string, owner: string, ids: string[]): boolean {
  // The set makes repeated ids count once: me, bob, bob leaves bob. Without ids besides the
  // owner's, or with a third person, the answer is false, so a doubtful conversation stays.
  const others = new Set(ids.filter((id) => id !== owner));
  return others.size === 1 && others.has(peer);
}
