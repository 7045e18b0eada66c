import { sessionJob } from '@/areas/account/session/sessionJob';
import { getReturnedIdentityStatus } from '../relationships/relationshipService';
import { findExistingPeople, resolveContactIdentity } from './contactIdentity';
import type { FoundPerson } from './contactRecords';
import {
  clearLocalContactDeleted,
  type LocalContact,
  type LocalContactMetadata,
  loadLocalContacts,
  loadReturningLocalContacts,
  normalizeContactPhoneIdentity,
  removeReturningLocalContact,
  updateLocalContacts,
  upsertReturningLocalContact,
} from './localContacts';
import { mergeContactsByUid } from './mergeContacts';

/** What a refresh found out about one contact. */
export type ContactNews =
  | { fate: 'kept'; ovUserId: string; avatar: string; metadata: Partial<LocalContactMetadata> }
  | { fate: 'replaced'; by: LocalContact }
  | { fate: 'returned' };

/** How the stored list names a contact; "" for one that nobody can be found by. */
const contactKey = ({ ovUserId, phone }: LocalContact): string =>
  ovUserId || normalizeContactPhoneIdentity(phone);

/** Tells the server's news to the list of this moment, which alone says who is a contact. */
export function withNews(
  stored: readonly LocalContact[],
  newsByKey: ReadonlyMap<string, ContactNews>,
): LocalContact[] {
  const replacements: LocalContact[] = [];
  const kept: LocalContact[] = [];
  for (const contact of stored) {
    const news = newsByKey.get(contactKey(contact));
    if (!news) kept.push(contact);
    else if (news.fate === 'replaced') replacements.push(news.by);
    else if (news.fate === 'kept') {
      kept.push({
        ...contact,
        ovUserId: news.ovUserId,
        avatar: news.avatar || contact.avatar,
        localMetadata: { ...contact.localMetadata, ...news.metadata },
      });
    }
  }
  return mergeContactsByUid([...replacements, ...kept]);
}

/**
 * Looks up who the contacts are now. Returns the list as written; without an answer the given one.
 * Calls during a refresh share it.
 */
export async function refreshPhoneContactsFromServer(
  owner: string,
  contacts: LocalContact[],
): Promise<LocalContact[]> {
  try {
    return (await refresh(owner)) ?? contacts;
  } catch (error) {
    console.warn(
      '[ContactRuntime] lifecycle/profile refresh failed; keeping local contact authority',
      error,
    );
    return contacts;
  }
}

const refresh = sessionJob<LocalContact[] | null>(null, async ({ owner, isCurrent }) => {
  const newsByKey = new Map<string, ContactNews>();
  const known: [key: string, contact: LocalContact][] = [];
  for (const contact of await loadLocalContacts(owner)) {
    if (!isCurrent()) return null;
    const identified = await identify(owner, contact);
    if (identified) known.push([contactKey(contact), identified]);
  }
  const ids = known.map(([, { ovUserId }]) => ovUserId);
  const people = await findExistingPeople(owner, ids);
  for (const [key, contact] of known) {
    if (!isCurrent()) return null;
    const person = people.get(contact.ovUserId);
    const news = person ? kept(contact, person.avatar) : await searchByPhone(owner, contact);
    if (news) newsByKey.set(key, news);
  }
  await forgetReconnected(owner, people);
  return updateLocalContacts(owner, (stored) => withNews(stored, newsByKey));
});

/** Who is a contact again has come back for good. */
async function forgetReconnected(owner: string, people: ReadonlyMap<string, unknown>) {
  // What can't be read or written shows once more, and the next refresh tries again.
  const returning = await loadReturningLocalContacts(owner).catch(() => []);
  for (const { currentOvUserId } of returning) {
    if (people.has(currentOvUserId)) {
      await removeReturningLocalContact(owner, currentOvUserId).catch(() => {});
    }
  }
}

/** The contact with the id of its account; null while nobody knows that. */
async function identify(owner: string, contact: LocalContact): Promise<LocalContact | null> {
  const { identityStatus, legacyUid } = contact.localMetadata;
  if (identityStatus !== 'unresolved') return contact;
  try {
    const found = await resolveContactIdentity(owner, { legacyUid, phone: contact.phone });
    if (!found) return null;
    const localMetadata: LocalContactMetadata = {
      ...contact.localMetadata,
      identityStatus: 'canonical',
      reconciledAt: Date.now(),
      reconciledFrom: legacyUid ? 'legacy_uid' : 'phone',
    };
    return { ...contact, ovUserId: found.ovUserId, localMetadata };
  } catch (error) {
    console.warn('[ContactRuntime] identity reconciliation failed; preserving contact', error);
    return null;
  }
}

function kept(
  { ovUserId, localMetadata }: LocalContact,
  avatar = '',
  lifecycleStatus: LocalContactMetadata['lifecycleStatus'] = 'active',
): ContactNews {
  const { identityStatus, reconciledAt, reconciledFrom } = localMetadata;
  const reconciliation = { identityStatus, reconciledAt, reconciledFrom };
  return {
    fate: 'kept',
    ovUserId,
    avatar,
    metadata: { ...reconciliation, lifecycleStatus, lifecycleCheckedAt: Date.now() },
  };
}

/** The account is gone: the person may be back under a new one with the same number. */
async function searchByPhone(owner: string, contact: LocalContact): Promise<ContactNews | null> {
  const historicalId = contact.ovUserId;
  const phone = contact.phone.trim();
  try {
    const found = phone ? await resolveContactIdentity(owner, { phone }) : null;
    if (!found) return kept(contact, '', 'counterpart_deleted');
    if (found.ovUserId === historicalId) return kept(contact);
    // Without an answer the contact is shown as gone, and the next refresh asks again.
    const returned = await getReturnedIdentityStatus(historicalId, phone).catch(() => null);
    const current = { ...found, ...withoutEmpty(returned?.currentUser ?? {}) };
    if (returned?.status === 'already_reconnected' && current.ovUserId === found.ovUserId) {
      // Both only clear marks that would hide the person.
      await removeReturningLocalContact(owner, historicalId).catch(() => {});
      await clearLocalContactDeleted(owner, found.ovUserId).catch(() => {});
      return {
        fate: 'replaced',
        by: reconnected(contact, current, returned.currentRelationshipId),
      };
    }
    if (returned?.status !== 'returned_unlinked') return kept(contact, '', 'counterpart_deleted');
    await upsertReturningLocalContact(owner, {
      historicalOvUserId: historicalId,
      currentOvUserId: found.ovUserId,
      name: current.name || contact.name,
      phone: current.phone || phone,
      avatar: current.avatar,
      detectedAt: Date.now(),
      status: 'returned_pending_relink',
    });
    return { fate: 'returned' };
  } catch (error) {
    console.warn(
      '[ContactRuntime] phone identity lifecycle check failed; preserving contact',
      error,
    );
    return null;
  }
}

const withoutEmpty = (fields: Partial<FoundPerson>): Partial<FoundPerson> =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value));

function reconnected(
  old: LocalContact,
  current: FoundPerson,
  relationshipId: string,
): LocalContact {
  const source = 'orvanta_accepted_return_relationship';
  return {
    ovUserId: current.ovUserId,
    name: current.name || old.name,
    phone: current.phone || old.phone,
    avatar: current.avatar,
    addedAt: old.addedAt,
    source,
    localMetadata: {
      ...old.localMetadata,
      source,
      identityStatus: 'canonical',
      lifecycleStatus: 'active',
      historicalOvUserId: old.ovUserId,
      relationshipId,
      reconciledAt: Date.now(),
      reconciledFrom: 'accepted_return_relationship',
    },
  };
}
