/*
 * Follows a former contact from an old account to a new one: looks up the successor, sends the
 * resync request and removes what the phone keeps of the old entry. Questions to the server go
 * through the relationship service, the phone's own lists through localContacts, both for the
 * given owner. A request reaches the server before the local entry changes, so a rejected one
 * leaves that entry as it was.
 */
import type { PublicIdentity } from '@/contract/contactRequests';
import { getReturnedIdentityStatus, sendResyncRequest } from '../relationships/relationshipService';
import type { ReturningContact } from '../storedKeys';
import {
  deleteLocalContact,
  loadLocalContacts,
  loadReturningLocalContacts,
  removeReturningLocalContact,
  upsertReturningLocalContact,
} from './localContacts';

/** Sends a request to a former contact with a new account. */
export async function requestResync(
  owner: string,
  entry: ReturningContact,
  note?: string,
): Promise<void> {
  const { historicalOvUserId, currentOvUserId, phone } = entry;
  await sendResyncRequest({
    historicalUserId: historicalOvUserId,
    currentUserId: currentOvUserId,
    phone,
    ...(note && { note }),
  });
  // A detectedAt of 0 becomes the present time; an earlier one is kept.
  await upsertReturningLocalContact(owner, {
    ...entry,
    detectedAt: entry.detectedAt || Date.now(),
    status: 'resync_requested',
  });
}

/** The new account of somebody who has left Orvanta and come back, by the number that this phone knows. */
export async function findSuccessor(
  owner: string,
  historicalId: string,
): Promise<PublicIdentity | null> {
  const [contacts, returning] = await Promise.all([
    loadLocalContacts(owner),
    loadReturningLocalContacts(owner),
  ]);
  // An entry in the returning list wins; contacts match by their present id or by the historical
  // one in their metadata.
  const known =
    returning.find(({ historicalOvUserId }) => historicalOvUserId === historicalId) ??
    contacts.find(
      ({ ovUserId, localMetadata }) =>
        ovUserId === historicalId || localMetadata.historicalOvUserId === historicalId,
    );
  // For an unknown person the phone is '', which the service answers with "unresolved" without a
  // request, so the result is null.
  const { currentUser } = await getReturnedIdentityStatus(historicalId, known?.phone ?? '');
  return currentUser ?? null;
}

/** Chats and calls stay. */
export async function deleteReturnedContact(owner: string, entry: ReturningContact): Promise<void> {
  await removeReturningLocalContact(owner, entry.historicalOvUserId);
  await deleteLocalContact(owner, entry.historicalOvUserId, entry.phone);
}
