import { keyValue } from '@/platform/keyValue';
import { removeLocalContactForEndedRelationship } from '../contacts/localContacts';
import { ownedList } from '../phoneStorage/ownedList';
import { isCanonicalUserId } from '../session/access';
import { type Fields, fieldsOf } from '../supabase/repositories/userRecords';
import { clearLocalRelationshipState } from './localStates';
import { markLocalRelationshipTerminated } from './terminationCutoffs';

const conversationList = ownedList('orvanta:chat:conversation-list:v2:', (stored) => stored);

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

/** After the own person has ended a relationship: takes what belongs to the two off this phone. */
export async function terminateLocalRelationshipContent(
  owner: string,
  peer: string,
  phone = '',
  relationshipId = '',
): Promise<void> {
  if (!owner || !peer) return;
  await markLocalRelationshipTerminated(owner, peer, relationshipId);
  await removeLocalContactForEndedRelationship(owner, peer, phone);
  // From here on the cutoff hides whatever can't be removed.
  await clearLocalRelationshipState(owner, peer).catch(() => {});
  await deleteMessages(owner, peer);
  await conversationList
    .change(owner, (rows) => rows.filter((row) => !isConversationWith(peer, owner, row)))
    .catch(() => {});
}

async function deleteMessages(owner: string, peer: string): Promise<void> {
  const prefix = `orvanta:chat:messages:v1:${owner}:`;
  for (const key of await keyValue.keys(prefix).catch(() => [])) {
    const conversation = key.slice(prefix.length);
    // A group's messages are kept under its bare id, also when only two people have written there.
    if (!conversation || isCanonicalUserId(conversation)) continue;
    const messages = await readList(key);
    const parties = messages.flatMap((message) => idsOf(message, messageParties));
    if (isOnly(peer, owner, parties)) await keyValue.remove(key);
  }
}

/** The messages as stored: the new cutoff would hide them. What can't be read stays. */
async function readList(key: string): Promise<Fields[]> {
  try {
    const stored: unknown = JSON.parse((await keyValue.get(key)) ?? 'null');
    return Array.isArray(stored) ? stored.map(fieldsOf) : [];
  } catch {
    return [];
  }
}

function isConversationWith(peer: string, owner: string, value: unknown): boolean {
  const row = fieldsOf(value);
  if (row.isGroup === true || row.type === 'group') return false;
  return isOnly(peer, owner, idsOf(row, conversationParties));
}

/** Each field holds one person or several, by id or as a record. */
function idsOf(fields: Fields, names: string[]): string[] {
  return names
    .flatMap((name) => fields[name])
    .map((person) => {
      const { ovUserId, user_id, uid, id } = fieldsOf(person);
      const isRecord = typeof person === 'object' && person !== null;
      return String((isRecord ? ovUserId || user_id || uid || id : person) || '').trim();
    })
    .filter(Boolean);
}

function isOnly(peer: string, owner: string, ids: string[]): boolean {
  const others = new Set(ids.filter((id) => id !== owner));
  return others.size === 1 && others.has(peer);
}
