import { getRelationshipPolicy } from '@/areas/people/relationships/relationshipService';
import { brovikAlertAlert } from '@/base/alerts/alertBus';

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

/** Why nobody can write to this person now; "" if they can, or if the server can't tell. */
export async function findRefusal(contactUid: string): Promise<string> {
  const policy = await getRelationshipPolicy(contactUid, 'message').catch(() => null);
  if (!policy?.ok || policy.canMessage) return '';
  return textByReason[policy.reason] ?? unavailable;
}

/** The sentence to show for a refused message. */
export async function explainRefusal(contactUid: string): Promise<string> {
  return (await findRefusal(contactUid)) || unavailable;
}

export const alertRefusal = (text: string) => brovikAlertAlert('Message unavailable', text);
