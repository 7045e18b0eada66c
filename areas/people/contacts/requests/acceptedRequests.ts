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
const rememberedTokens = 250;

const processedTokens = ownedList(acceptedRequestsKey, (stored) => stored.map(String));

async function ask(path: string, body?: object): Promise<Fields> {
  const { isOk, fields } = await askAsUser(path, { body, deadline });
  if (!isOk) throw new Error('Contact acceptance handoff is unavailable');
  return fields;
}

/** Somebody has said yes to a request of the owner. */
interface ContactAcceptanceEvent {
  id: string;
  /** Who said yes. */
  ovUserId: string;
  name: string;
  phone: string;
  avatar: string;
  acceptedAt: string;
  requestType: string;
  relationshipId: string;
  /** How the owner knew someone who is back under a new account; else "". */
  historicalUserId: string;
  historicalRelationshipId: string;
}

/** Null for what names nobody but the owner. */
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

/** Tells an acceptance from a later one of the same request. */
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

/** Makes the person a contact again, whatever ended or hid the relationship before. */
async function apply(owner: string, event: ContactAcceptanceEvent): Promise<void> {
  await forgetEndedRelationship(owner, event.ovUserId);
  for (const id of [event.ovUserId, event.historicalUserId]) {
    // An entry that stays is shown as returned until the next refresh removes it.
    await removeReturningLocalContact(owner, id).catch(() => {});
  }
  // Last of all: whoever shows contacts looks at all of this when their list changes.
  await upsertLocalContact(owner, contactOf(event));
}

async function isAfterEnd(owner: string, event: ContactAcceptanceEvent): Promise<boolean> {
  const endedAt = await getLocalTerminationCutoff(owner, event.ovUserId);
  return endedAt > 0 && Date.parse(event.acceptedAt) > endedAt;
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
  // Saved before the acknowledgement: an event that comes again is known then.
  await processedTokens.change(owner, () => [...processed].slice(-rememberedTokens));
  if (isCurrent()) await ask('/push/contact-acceptances/ack', { ids: handled });
  return added;
});
