import { sessionJob } from '@/areas/account/session/sessionJob';
import { type Fields, fieldsOf } from '@/base/fields';
import { ownedList } from '@/base/storage/ownedList';
import { askAsUser } from '@/server/askApi';
import { getLocalTerminationCutoff } from '../../relationships/terminationCutoffs';
import { acceptedRequestsKey } from '../../storedKeys';
import { filledText } from '../contactRecords';
import {
  loadLocalContacts,
  removeReturningLocalContact,
  upsertLocalContact,
} from '../localContacts';
import { forgetEndedRelationship } from '../relationshipRenewal';

const deadline = 15_000;
const maxProcessedTokens = 250;

const processedTokens = ownedList(acceptedRequestsKey, (stored) => stored.map(String));

async function ask(path: string, body?: object): Promise<Fields> {
  const { isOk, fields } = await askAsUser(path, { body, deadline });
  if (!isOk) throw new Error('Contact acceptance handoff is unavailable');
  return fields;
}

/** Somebody has accepted a request of the owner. */
interface ContactAcceptanceEvent {
  id: string;
  /** The person who accepted. */
  ovUserId: string;
  name: string;
  phone: string;
  avatar: string;
  acceptedAt: string;
  requestType: string;
  relationshipId: string;
  /** The former id of somebody with a new account; else "". */
  historicalUserId: string;
  historicalRelationshipId: string;
}

/** Null without another person. */
function eventOf(value: unknown, owner: string): ContactAcceptanceEvent | null {
  const fields = fieldsOf(value);
  const text = (name: string) => filledText(fields, name).trim();
  const event = {
    id: text('id'),
    ovUserId: text('ovUserId'),
    name: text('name'),
    phone: text('phone'),
    avatar: text('avatar'),
    acceptedAt: text('acceptedAt'),
    requestType: text('requestType') || 'contact_request',
    relationshipId: text('relationshipId'),
    historicalUserId: text('historicalUserId'),
    historicalRelationshipId: text('historicalRelationshipId'),
  };
  return event.id && event.ovUserId && event.ovUserId !== owner ? event : null;
}

/** The same request may be accepted again later, with another relationship. */
const tokenOf = ({ id, relationshipId }: ContactAcceptanceEvent): string =>
  relationshipId ? `${id}:${relationshipId}` : id;

function contactOf(event: ContactAcceptanceEvent) {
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
async function apply(owner: string, event: ContactAcceptanceEvent): Promise<void> {
  await forgetEndedRelationship(owner, event.ovUserId);
  for (const id of [event.ovUserId, event.historicalUserId]) {
    // If this fails, the next refresh removes the entry.
    await removeReturningLocalContact(owner, id).catch(() => {});
  }
  // Last, as its listeners read all of the above.
  await upsertLocalContact(owner, contactOf(event));
}

async function isAfterEnd(owner: string, event: ContactAcceptanceEvent): Promise<boolean> {
  const endedAt = await getLocalTerminationCutoff(owner, event.ovUserId);
  return endedAt > 0 && Date.parse(event.acceptedAt) > endedAt;
}

/**
 * Adds the people who accepted a request. Returns how many are new on this phone. An acceptance
 * that was handled before is ignored, as the contact may have been deleted since.
 */
export const receiveAcceptedContactRequests = sessionJob(0, async ({ owner, isCurrent }) => {
  const { events } = await ask('/push/contact-acceptances');
  const processed = new Set(await processedTokens.load(owner));
  const handled: string[] = [];
  let added = 0;
  for (const value of Array.isArray(events) ? events : []) {
    if (!isCurrent()) return added;
    const event = eventOf(value, owner);
    if (!event) continue;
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
  if (isCurrent()) await ask('/push/contact-acceptances/ack', { ids: handled });
  return added;
});
