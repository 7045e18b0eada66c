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

/** Why the person can't be written to now; "" while nothing is in the way, or nobody can say. */
export async function findRefusal(contactUid: string): Promise<string> {
  const policy = await getRelationshipPolicy(contactUid, 'message').catch(() => null);
  if (!policy?.ok || policy.canMessage) return '';
  return textByReason[policy.reason] ?? unavailable;
}

/** The sentence for a message that the server has refused. */
export async function explainRefusal(contactUid: string): Promise<string> {
  return (await findRefusal(contactUid)) || unavailable;
}

export const alertRefusal = (text: string) => brovikAlertAlert('Message unavailable', text);
