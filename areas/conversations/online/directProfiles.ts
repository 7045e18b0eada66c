/*
 * Fills in names and pictures for people in direct conversations who are not among the contacts.
 * It collects their ids from the session, requests those not yet asked for on this connection, and
 * writes the answer to the app store and the conversation records.
 */
import { getProfileIdentityMetadata } from '@/areas/account/profiles/usersRepository';
import { useAppStore } from '@/store/appStore';
import { changeRecords, type ListSession, type OnlineList } from '../listSession';
import { counterpartOf, isGroup } from '../records';

function unknownPeopleIn({ owner, contacts, records }: ListSession): string[] {
  const known = new Set(contacts?.map(({ ovUserId }) => ovUserId));
  const people = records.filter((one) => !isGroup(one)).map((one) => counterpartOf(owner, one));
  return [...new Set(people)].filter((id) => id && !known.has(id));
}

/**
 * Loads names and pictures of people who aren't contacts, and saves them with the conversations.
 */
export async function hydrateDirectConversationProfiles({
  session,
  isOpen,
  asked,
}: OnlineList): Promise<void> {
  const ids = unknownPeopleIn(session).filter((id) => !asked.has(id));
  if (!isOpen || !ids.length) return;
  try {
    const found = await getProfileIdentityMetadata(ids);
    // Ids are marked after the answer, so a failed request can be repeated, while people without a
    // profile aren't asked for again.
    for (const id of ids) asked.add(id);
    if (!found.length) return;
    useAppStore.getState().upsertProfileIdentities(found);
    const profiles = new Map(found.map((profile) => [profile.ovUserId, profile]));
    // The records are taken anew here, as the list may have changed during the request.
    await changeRecords(session, async (records) =>
      records.map((record) => {
        const id = isGroup(record) ? '' : counterpartOf(session.owner, record);
        const profile = profiles.get(id);
        if (!profile) return record;
        return { ...record, contactName: profile.name, contactAvatar: profile.avatar };
      }),
    );
  } catch (error) {
    console.warn('[Messages] direct profile avatar hydration failed', error);
  }
}
