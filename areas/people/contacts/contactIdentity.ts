import {
  getProfileIdentityMetadata,
  type ProfileIdentity,
} from '@/areas/account/profiles/usersRepository';
import { fieldsOf } from '@/base/fields';
import { resolveIdentity } from '@/contract/profiles';
import { runProcedure } from '@/server/runProcedure';
import { type FoundPerson, filledText } from './contactRecords';

/** Finds the account behind a legacy id or a phone number; null unless exactly one matches. */
export async function resolveContactIdentity(
  owner: string,
  { legacyUid, phone }: { legacyUid?: string; phone: string },
): Promise<FoundPerson | null> {
  const data = await runProcedure(resolveIdentity, {
    p_requester_user_id: owner,
    p_legacy_uid: legacyUid || null,
    p_phone: phone || null,
  });
  const reply = fieldsOf(data);
  const user = fieldsOf(reply.user);
  const ovUserId = filledText(user, 'ovUserId').trim();
  if (reply.status !== 'resolved' || !ovUserId) return null;
  return {
    ovUserId,
    name: filledText(user, 'name'),
    phone: filledText(user, 'phone'),
    avatar: filledText(user, 'avatar'),
  };
}

/**
 * The people who still have an account, by id. Rejects for an expired session, which sees nobody,
 * not even itself.
 */
export async function findExistingPeople(
  owner: string,
  ids: readonly string[],
): Promise<Map<string, ProfileIdentity>> {
  const identities = await getProfileIdentityMetadata([owner, ...ids]);
  const byId = new Map(identities.map((identity) => [identity.ovUserId, identity]));
  if (!byId.has(owner)) throw new Error('The server shows nobody to this session.');
  return byId;
}
