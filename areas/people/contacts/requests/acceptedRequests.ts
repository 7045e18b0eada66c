import { sessionJob } from '@/areas/account/session/sessionJob';
import { ownedList } from '@/base/storage/ownedList';
import {
  acknowledgeAcceptances,
  type ContactAcceptance,
  contactAcceptances,
} from '@/contract/contactRequests';
import { ask } from '@/server/ask';
import { getLocalTerminationCutoff } from '../../relationships/terminationCutoffs';
import { acceptedRequestsKey } from '../../storedKeys';
import {
  loadLocalContacts,
  removeReturningLocalContact,
  upsertLocalContact,
} from '../localContacts';
import { forgetEndedRelationship } from '../relationshipRenewal';

const maxProcessedTokens = 250;

const processedTokens = ownedList(acceptedRequestsKey, (stored) => stored.map(String));

const options = { failure: 'Contact acceptance handoff is unavailable' };

/** The same request may be accepted again later, with another relationship. */
const tokenOf = ({ id, relationshipId }: ContactAcceptance): string =>
  relationshipId ? `${id}:${relationshipId}` : id;

function contactOf(event: ContactAcceptance) {
  const { id, ovUserId, name, phone, avatar, historicalUserId, ...acceptance } = event;
  return {
    ovUserId,
    name,
    phone,
    avatar,
    source:
      event.requestType === 'resync_request'
        ? 'orvanta_resync_acceptance'
        : 'orvanta_contact_acceptance',
    localMetadata: {
      ...acceptance,
      acceptanceId: id,
      historicalOvUserId: historicalUserId,
      acceptanceRecoveredAt: Date.now(),
    },
  };
}

/** Adds the contact, and removes all marks of an earlier end. */
async function apply(owner: string, event: ContactAcceptance): Promise<void> {
  await forgetEndedRelationship(owner, event.ovUserId);
  for (const id of [event.ovUserId, event.historicalUserId]) {
    // If this fails, the next refresh removes the entry.
    await removeReturningLocalContact(owner, id).catch(() => {});
  }
  // Last, as its listeners read all of the above.
  await upsertLocalContact(owner, contactOf(event));
}

async function isAfterEnd(owner: string, event: ContactAcceptance): Promise<boolean> {
  const endedAt = await getLocalTerminationCutoff(owner, event.ovUserId);
  return endedAt > 0 && Date.parse(event.acceptedAt) > endedAt;
}

/**
 * Adds the people who accepted a request. Returns how many are new on this phone. An acceptance
 * that was handled before is ignored, as the contact may have been deleted since.
 */
export const receiveAcceptedContactRequests = sessionJob(0, async ({ owner, isCurrent }) => {
  const { events } = await ask(contactAcceptances, {}, options);
  const processed = new Set(await processedTokens.load(owner));
  const handled: string[] = [];
  let added = 0;
  for (const event of events) {
    if (!isCurrent()) return added;
    if (!event.id || !event.ovUserId || event.ovUserId === owner) continue;
    const token = tokenOf(event);
    if (!processed.has(token) || (await isAfterEnd(owner, event))) {
      const contacts = await loadLocalContacts(owner);
      await apply(owner, event);
      if (!contacts.some(({ ovUserId }) => ovUserId === event.ovUserId)) added += 1;
      processed.add(token);
    }
    handled.push(event.id);
  }
  if (!handled.length) return added;
  // Saved before the acknowledgement, so that a repeated event is recognised.
  await processedTokens.change(owner, () => [...processed].slice(-maxProcessedTokens));
  if (isCurrent()) await ask(acknowledgeAcceptances, { ids: handled }, options);
  return added;
});
