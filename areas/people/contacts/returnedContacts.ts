import { sendResyncRequest } from '../relationships/relationshipService';
import type { ReturningContact } from '../storedKeys';
import {
  deleteLocalContact,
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
  await upsertReturningLocalContact(owner, {
    ...entry,
    detectedAt: entry.detectedAt || Date.now(),
    status: 'resync_requested',
  });
}

/** Chats and calls stay. */
export async function deleteReturnedContact(owner: string, entry: ReturningContact): Promise<void> {
  await removeReturningLocalContact(owner, entry.historicalOvUserId);
  await deleteLocalContact(owner, entry.historicalOvUserId, entry.phone);
}
