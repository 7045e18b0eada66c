/*
 * Brings the stored contacts in line with the server. A refresh resolves contacts that have no
 * confirmed account yet, looks all accounts up in one call, and searches by phone number for a
 * successor of each account that is gone. What it learns is gathered as news per contact key, and
 * `withNews` applies it at the very end to the list as it is then, so changes made during the
 * refresh survive. A contact whose check fails gets no news and stays as it was.
 */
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

/** What a refresh has found out about one contact. */
export type ContactNews =
  | {
      fate: 'kept';
      ovUserId: string;
      avatar: string;
      phone?: string;
      metadata: Partial<LocalContactMetadata>;
    }
  | { fate: 'replaced'; by: LocalContact }
  | { fate: 'returned' };

/** Identifies a contact in the stored list; "" if it has neither id nor number. */
const contactKey = ({ ovUserId, phone }: LocalContact): string =>
  ovUserId || normalizeContactPhoneIdentity(phone);

/**
 * Applies the server's news to the current list. Never adds contacts: only the list says who is
 * one.
 */
export function withNews(
  stored: readonly LocalContact[],
  newsByKey: ReadonlyMap<string, ContactNews>,
): LocalContact[] {
  // Fate "returned" has no branch below, so such a contact leaves the list; `searchByPhone` has
  // already stored it among the returning ones.
  const replacements: LocalContact[] = [];
  const kept: LocalContact[] = [];
  for (const contact of stored) {
    const news = newsByKey.get(contactKey(contact));
    // Also covers contacts that were added after the refresh read the list.
    if (!news) kept.push(contact);
    else if (news.fate === 'replaced') replacements.push(news.by);
    else if (news.fate === 'kept') {
      // An empty avatar or phone in the news doesn't erase the stored one, and metadata keys that
      // the news doesn't name stay.
      kept.push({
        ...contact,
        ovUserId: news.ovUserId,
        avatar: news.avatar || contact.avatar,
        phone: news.phone || contact.phone,
        localMetadata: { ...contact.localMetadata, ...news.metadata },
      });
    }
  }
  // A replacement carries the id of the new account, which may be in the list already. Both
  // entries then reach the merge, the replacement first.
  return mergeContactsByUid([...replacements, ...kept]);
}

/**
 * Updates the contacts from the server. Returns the new list, or the given one without an answer.
 * Calls during a refresh share it.
 */
export async function refreshPhoneContactsFromServer(
  owner: string,
  contacts: LocalContact[],
): Promise<LocalContact[]> {
  try {
    // Only null falls back to the given list; an empty list is a real answer.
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
  // The key is taken before `identify` fills in the account id. A contact stored without an id has
  // its number as key; with the new id "ann" its key would be "ann", which matches nothing in the
  // stored list.
  const known: [key: string, contact: LocalContact][] = [];
  for (const contact of await loadLocalContacts(owner)) {
    if (!isCurrent()) return null;
    const identified = await identify(owner, contact);
    if (identified) known.push([contactKey(contact), identified]);
  }
  const ids = known.map(([, { ovUserId }]) => ovUserId);
  // If this rejects, the refresh ends before any news is applied, and the caller gets its own list
  // back.
  const people = await findExistingPeople(owner, ids);
  for (const [key, contact] of known) {
    // Checked for each contact, as `searchByPhone` also writes to the owner's local lists.
    if (!isCurrent()) return null;
    const person = people.get(contact.ovUserId);
    const news = person ? kept(contact, person) : await searchByPhone(owner, contact);
    if (news) newsByKey.set(key, news);
  }
  // Runs after the loop, so it also removes an entry that `searchByPhone` has just added for an
  // account that is a contact already.
  await forgetReconnected(owner, people);
  return updateLocalContacts(owner, (stored) => withNews(stored, newsByKey));
});

/** Removes people who are contacts again from the list of returning ones. */
async function forgetReconnected(owner: string, people: ReadonlyMap<string, unknown>) {
  // On failure the next refresh tries again.
  const returning = await loadReturningLocalContacts(owner).catch(() => []);
  for (const { currentOvUserId } of returning) {
    if (people.has(currentOvUserId)) {
      // Caught one by one, so that a failure doesn't keep the other entries from being removed.
      await removeReturningLocalContact(owner, currentOvUserId).catch(() => {});
    }
  }
}

/** Finds the account of an unresolved contact; null if there is none. */
async function identify(owner: string, contact: LocalContact): Promise<LocalContact | null> {
  const { identityStatus, legacyUid } = contact.localMetadata;
  // Contacts with any other status pass unchanged, without asking the server.
  if (identityStatus !== 'unresolved') return contact;
  try {
    const found = await resolveContactIdentity(owner, { legacyUid, phone: contact.phone });
    if (!found) return null;
    // Not stored here: `kept` copies the three reconciliation fields into the news.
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

/**
 * Called without a person, it leaves avatar and phone empty, so `withNews` keeps the stored ones
 * and only the status and check time are new.
 */
function kept(
  { ovUserId, localMetadata }: LocalContact,
  { avatar = '', phone }: { avatar?: string; phone?: string } = {},
  lifecycleStatus: LocalContactMetadata['lifecycleStatus'] = 'active',
): ContactNews {
  // Only these fields are taken from the contact read at the start. Passing on all its metadata
  // would overwrite what changed during the refresh.
  const { identityStatus, reconciledAt, reconciledFrom } = localMetadata;
  const reconciliation = { identityStatus, reconciledAt, reconciledFrom };
  return {
    fate: 'kept',
    ovUserId,
    avatar,
    phone,
    metadata: { ...reconciliation, lifecycleStatus, lifecycleCheckedAt: Date.now() },
  };
}

/** For a deleted account: looks for a new one with the same number. */
async function searchByPhone(owner: string, contact: LocalContact): Promise<ContactNews | null> {
  const historicalId = contact.ovUserId;
  const phone = contact.phone.trim();
  try {
    // Without a number there is nothing to search by, which counts as no account found.
    const found = phone ? await resolveContactIdentity(owner, { phone }) : null;
    if (!found) return kept(contact, {}, 'counterpart_deleted');
    // The number still leads to the same account, so it exists although the earlier lookup didn't
    // return it.
    if (found.ovUserId === historicalId) return kept(contact);
    // On failure the contact shows as deleted until the next refresh.
    const returned = await getReturnedIdentityStatus(historicalId, phone).catch(() => null);
    // Empty values are dropped first, so an avatar of "" in the second answer can't replace the
    // one just found.
    const current = { ...found, ...withoutEmpty(returned?.currentUser ?? {}) };
    // The ids must agree. If the relationship was renewed with another account than the one the
    // number leads to, the contact is marked as deleted below.
    if (returned?.status === 'already_reconnected' && current.ovUserId === found.ovUserId) {
      // Not essential: both only remove marks that hide the person.
      await removeReturningLocalContact(owner, historicalId).catch(() => {});
      await clearLocalContactDeleted(owner, found.ovUserId).catch(() => {});
      return {
        fate: 'replaced',
        by: reconnected(contact, current, returned.currentRelationshipId ?? ''),
      };
    }
    // Also reached when the status request failed and `returned` is null.
    if (returned?.status !== 'returned_unlinked') return kept(contact, {}, 'counterpart_deleted');
    // Must succeed before "returned" is reported, as that removes the contact. If it fails, the
    // catch below returns null and the person stays in the list.
    await upsertReturningLocalContact(owner, {
      historicalOvUserId: historicalId,
      currentOvUserId: found.ovUserId,
      name: current.name || contact.name,
      formerName: contact.name,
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

/**
 * Name and phone fall back to the old contact, but the avatar is that of the new account even if
 * empty. The old id lives on in the metadata.
 */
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
