import { useAppStore } from '@/store/appStore';
import { removeReturningLocalContact, upsertLocalContact } from '../localContacts';
import { forgetEndedRelationship } from '../relationshipRenewal';
import { type ContactRequest, respondToRequest } from './contactRequests';
import { sendContactAcceptedPush } from './requestPushes';

/** Accepts the request and adds the sender to the contacts. */
export async function acceptContactRequest(request: ContactRequest): Promise<void> {
  const owner = useAppStore.getState().user?.ovUserId ?? '';
  const answer = await respondToRequest(request, owner, 'accepted');
  if (!answer.ok) throw new Error(answer.error || 'Unable to accept request');
  const { fromUid, fromName, fromPhone, fromAvatar } = request;
  if (!fromUid) return;
  await forgetEndedRelationship(owner, fromUid);
  // If this fails, the next refresh removes the entry.
  await removeReturningLocalContact(owner, fromUid).catch(() => {});
  await upsertLocalContact(owner, {
    ovUserId: fromUid,
    name: fromName,
    phone: fromPhone,
    avatar: fromAvatar,
    source: 'orvanta_contact_request_accepted',
    localMetadata: {
      relationshipId: answer.relationshipId,
      requestType: answer.requestType,
      acceptedAt: Date.now(),
    },
  });
}

/** Sends the push. Needn't be awaited: the other phone also polls. */
export async function announceAcceptance({ fromUid }: ContactRequest): Promise<void> {
  const me = useAppStore.getState().user;
  if (!me || !fromUid) return;
  await sendContactAcceptedPush({
    toUid: fromUid,
    acceptedByUid: me.ovUserId,
    acceptedByName: me.name || me.display_name || 'Orvanta User',
    acceptedByPhone: me.phone ?? '',
    acceptedByAvatar: me.avatar || me.photo_url || '',
  });
}

/** False if it failed: the request then stays in the list. */
export async function declineContactRequest(request: ContactRequest): Promise<boolean> {
  const owner = useAppStore.getState().user?.ovUserId ?? '';
  try {
    return (await respondToRequest(request, owner, 'rejected')).ok;
  } catch (error) {
    console.warn('[Contacts] request could not be declined', error);
    return false;
  }
}
