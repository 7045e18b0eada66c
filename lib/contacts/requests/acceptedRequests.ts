import { type Fields, fieldsOf } from '../../fields';
import { ownedList } from '../../phoneStorage/ownedList';
import { askService } from '../../relationships/serviceRequest';
import { sessionJob } from '../../relationships/sessionJob';
import { getLocalTerminationCutoff } from '../../relationships/terminationCutoffs';
import { filledText } from '../contactRecords';
import {
  loadLocalContacts,
  removeReturningLocalContact,
  upsertLocalContact,
} from '../localContacts';
import { forgetEndedRelationship } from '../relationshipRenewal';

const deadline = 15_000;
const rememberedTokens = 250;

const processedTokens = ownedList('orvanta:contacts:accepted-processed:v1:', (stored) =>
  stored.map(String),
);

async function ask(path: string, body?: object): Promise<Fields> {
  const { isSuccess, reply } = await askService(path, { body, deadline });
  if (!isSuccess) throw new Error('Contact acceptance handoff is unavailable');
  return reply;
}

interface Acceptance {
  id: string;
  peer: string;
  /** Tells an acceptance from a later one of the same request. */
  token: string;
  acceptedAt: number;
  historicalUserId: string;
  fields: Fields;
}

/** Null for what names nobody but the owner. */
function acceptanceOf(value: unknown, owner: string): Acceptance | null {
  const fields = fieldsOf(value);
  const id = filledText(fields, 'id').trim();
  const peer = filledText(fields, 'ovUserId').trim();
  if (!id || !peer || peer === owner) return null;
  const relationshipId = filledText(fields, 'relationshipId').trim();
  return {
    id,
    peer,
    token: relationshipId ? `${id}:${relationshipId}` : id,
    acceptedAt: Date.parse(filledText(fields, 'acceptedAt')) || 0,
    historicalUserId: filledText(fields, 'historicalUserId').trim(),
    fields,
  };
}

function contactOf({ id, peer, fields }: Acceptance) {
  const requestType = filledText(fields, 'requestType') || 'contact_request';
  return {
    ovUserId: peer,
    name: filledText(fields, 'name') || 'Orvanta User',
    phone: filledText(fields, 'phone'),
    avatar: filledText(fields, 'avatar'),
    source:
      requestType === 'resync_request' ? 'orvanta_resync_acceptance' : 'orvanta_contact_acceptance',
    localMetadata: {
      acceptanceId: id,
      acceptedAt: fields.acceptedAt,
      requestType,
      relationshipId: filledText(fields, 'relationshipId'),
      historicalOvUserId: filledText(fields, 'historicalUserId'),
      historicalRelationshipId: filledText(fields, 'historicalRelationshipId'),
      acceptanceRecoveredAt: Date.now(),
    },
  };
}

/** Makes the person a contact again, whatever ended or hid the relationship before. */
async function apply(owner: string, acceptance: Acceptance): Promise<void> {
  await forgetEndedRelationship(owner, acceptance.peer);
  await upsertLocalContact(owner, contactOf(acceptance));
  for (const id of [acceptance.peer, acceptance.historicalUserId]) {
    // An entry that stays is shown as returned until the next refresh removes it.
    await removeReturningLocalContact(owner, id).catch(() => {});
  }
}

/**
 * Makes contacts of the people who accepted a request. Returns how many are new on this phone.
 * What was taken in before may have been deleted or ended since: only a later acceptance counts.
 */
export const receiveAcceptedContactRequests = sessionJob(0, async ({ owner, isCurrent }) => {
  const { events } = await ask('/push/contact-acceptances');
  const processed = new Set(await processedTokens.load(owner));
  const handled: string[] = [];
  let added = 0;
  for (const event of Array.isArray(events) ? events : []) {
    if (!isCurrent()) return added;
    const acceptance = acceptanceOf(event, owner);
    if (!acceptance) continue;
    const { id, peer, token, acceptedAt } = acceptance;
    const endedAt = processed.has(token) ? await getLocalTerminationCutoff(owner, peer) : 0;
    if (!processed.has(token) || (endedAt > 0 && acceptedAt > endedAt)) {
      const contacts = await loadLocalContacts(owner);
      await apply(owner, acceptance);
      if (!contacts.some(({ ovUserId }) => ovUserId === peer)) added += 1;
      processed.add(token);
    }
    handled.push(id);
  }
  if (!handled.length) return added;
  // Saved before the acknowledgement: an event that comes again is known then.
  await processedTokens.change(owner, () => [...processed].slice(-rememberedTokens));
  if (isCurrent()) await ask('/push/contact-acceptances/ack', { ids: handled });
  return added;
});
