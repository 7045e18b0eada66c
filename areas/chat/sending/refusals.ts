import { loadLocalBlockStates } from '@/areas/people/relationships/localBlocks';
import { getRelationshipPolicy } from '@/areas/people/relationships/relationshipService';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { formatMoment } from '@/base/dates';
import type { ChatRef } from '../chat.types';

const unavailable = 'Messaging is unavailable for this relationship.';

const textByReason: Record<string, string> = {
  counterpart_no_longer_on_orvanta:
    'Messages remain in history, but this Orvanta identity is no longer active.',
  relationship_disconnected:
    'This contact relationship is disconnected. A new Contact Request is required before messaging can resume.',
  relationship_terminated:
    'This relationship has been terminated. A new Contact Request is required before messaging can resume.',
  temporarily_unavailable: 'This contact is temporarily unavailable.',
  no_active_relationship: 'There is no active Orvanta contact relationship for this conversation.',
};

type Pair = Pick<ChatRef, 'me' | 'contactUid'>;

/** When this person's block of the other one ends, in milliseconds; 0 without one on this phone. */
export async function blockedUntil({ me, contactUid }: Pair): Promise<number> {
  const blocks = await loadLocalBlockStates(me).catch(() => []);
  return blocks.find(({ contactOvUserId }) => contactOvUserId === contactUid)?.blockedUntil ?? 0;
}

/** Why nobody can write to this person now; "" if they can, or if the server can't tell. */
export async function findRefusal(pair: Pair): Promise<string> {
  const policy = await getRelationshipPolicy(pair.contactUid, 'message').catch(() => null);
  if (!policy?.ok || policy.canMessage) return '';
  // The server tells neither side who has blocked whom.
  const end = await blockedUntil(pair);
  if (end) {
    return `You have blocked this contact until ${formatMoment(end)}. Unblock them to write.`;
  }
  return textByReason[policy.reason] ?? unavailable;
}

/** The sentence to show for a refused message. */
export const explainRefusal = async (pair: Pair): Promise<string> =>
  (await findRefusal(pair)) || unavailable;

export const alertRefusal = (text: string) => brovikAlertAlert('Message unavailable', text);
