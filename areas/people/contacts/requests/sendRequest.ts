import { useAppStore } from '@/store/appStore';
import { clearLocalRelationshipState } from '../../relationships/localStates';
import { getRelationshipPolicy } from '../../relationships/relationshipService';
import type { FoundPerson } from '../contactRecords';
import { loadPhoneAuthoritativeContacts } from '../contactRuntime';
import {
  clearLocalContactDeleted,
  loadDeletedLocalContactOvUserIds,
  loadReturningLocalContacts,
  upsertLocalContact,
} from '../localContacts';
import { requestResync } from '../returnedContacts';
import { createRequest, listPendingRequests } from './contactRequests';
import { sendContactRequestPush } from './requestPushes';

/** An active relationship whose contact is hidden on this phone. */
export interface RestoreOffer {
  relationshipId: string;
  wasDeletedHere: boolean;
}

export type SendOutcome =
  | { kind: 'requested' }
  /** The contact was restored without a request. */
  | { kind: 'restored' }
  /** The server did something else; nothing is left to do. */
  | { kind: 'updated' }
  /** Ask the person, then call `restoreContact`. */
  | { kind: 'restorable'; offer: RestoreOffer }
  /** The person has a new account: a Re-Sync request was sent now, or before. */
  | { kind: 'resyncRequested' }
  | { kind: 'resyncPending' }
  /** `message` is a sentence for people. */
  | { kind: 'refused'; message: string };

const refusals: Record<string, string> = {
  already_in_contacts: 'Already in contacts',
  request_already_sent: 'Request already sent',
};

const verificationRefusals =
  /Human Verification or active Dezev ir Edad|Human Verification required before sending contact requests/i;

/** Whether sending failed because the sender has to be verified first. */
export const needsHumanVerification = (error: unknown): boolean =>
  error instanceof Error && verificationRefusals.test(error.message);

/** Sends a contact request, or offers what fits an existing or earlier relationship. */
export async function sendContactRequest(person: FoundPerson, note = ''): Promise<SendOutcome> {
  const me = useAppStore.getState().user;
  const owner = me?.ovUserId ?? '';
  const target = person.ovUserId.trim();
  // On any failure here, the server decides when it gets the request.
  const [policy, deletedIds, contacts, returning] = await Promise.all([
    getRelationshipPolicy(target).catch(() => null),
    loadDeletedLocalContactOvUserIds(owner).catch((): string[] => []),
    loadPhoneAuthoritativeContacts(owner),
    loadReturningLocalContacts(owner).catch(() => []),
  ]);

  const returned = returning.find(({ currentOvUserId }) => currentOvUserId === target);
  if (returned?.status === 'resync_requested' && (await isWaitingFor(owner, target))) {
    return { kind: 'resyncPending' };
  }
  if (returned) {
    await requestResync(owner, returned, note.trim());
    return { kind: 'resyncRequested' };
  }

  const isShown = contacts.some(({ ovUserId }) => ovUserId === target);
  if (policy?.ok && policy.relationshipState === 'active' && !isShown) {
    const { relationshipId } = policy;
    const wasDeletedHere = deletedIds.includes(target);
    return { kind: 'restorable', offer: { relationshipId, wasDeletedHere } };
  }

  const { ok, error, action } = await createRequest(owner, target, note.trim());
  const refusal: SendOutcome = {
    kind: 'refused',
    message: refusals[error] || error || 'Unable to send request',
  };
  // One that waits already is announced, too: perhaps only its answer was lost. The server does that once.
  if (!ok && error !== 'request_already_sent') return refusal;
  const wasNotified = await sendContactRequestPush({
    recipientOvUserId: target,
    fromOvUserId: owner,
    fromName: me?.name ?? '',
  });
  if (!wasNotified) {
    console.warn('[Contacts] request saved but immediate FCM notification was not confirmed');
  }
  if (!ok) return refusal;
  if (action === 'request_created') return { kind: 'requested' };
  if (action !== 'restored_sender_only' && action !== 'restored_receiver_only') {
    return { kind: 'updated' };
  }
  await restoreLocally(owner, person, { source: 'orvanta_contact_request' });
  return { kind: 'restored' };
}

/**
 * False after a refusal, so that the person can be asked again. True if the server doesn't answer.
 */
async function isWaitingFor(owner: string, target: string): Promise<boolean> {
  const sent = await listPendingRequests(owner, 'outgoing').catch(() => null);
  return !sent || sent.some(({ toUid }) => toUid === target);
}

/** Unhides a contact whose relationship is still active. */
export async function restoreContact(person: FoundPerson, offer: RestoreOffer): Promise<void> {
  await restoreLocally(useAppStore.getState().user?.ovUserId ?? '', person, {
    source: 'orvanta_existing_relationship_restore',
    localMetadata: {
      ...(offer.relationshipId && { relationshipId: offer.relationshipId }),
      restoredAt: Date.now(),
      restoredFromLocalDelete: offer.wasDeletedHere,
    },
  });
}

async function restoreLocally(owner: string, person: FoundPerson, origin: object): Promise<void> {
  // The server has confirmed the relationship, so remove marks that say otherwise. If that fails,
  // the next restore does it.
  for (const clear of [clearLocalContactDeleted, clearLocalRelationshipState]) {
    await clear(owner, person.ovUserId).catch(() => {});
  }
  await upsertLocalContact(owner, { ...person, ...origin });
}
