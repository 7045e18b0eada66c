import { useAppStore } from '@/store/appStore';
import { removeReturningLocalContact, upsertLocalContact } from '../localContacts';
import { forgetEndedRelationship } from '../relationshipRenewal';
import { type ContactRequest, respondToRequest } from './contactRequests';
import { sendContactAcceptedPush } from './requestPushes';

/** Makes the sender a contact on this phone. */
export async function acceptContactRequest(request: ContactRequest): Promise<void> {
  const owner = useAppStore.getState().user?.ovUserId ?? '';
  const answer = await respondToRequest(request, owner, 'accepted');
  if (!answer.ok) throw new Error(answer.error || 'Unable to accept request');
  const { fromUid, fromName, fromPhone, fromAvatar } = request;
  if (!fromUid) return;
  await forgetEndedRelationship(owner, fromUid);
  // An entry that stays is shown as returned until the next refresh removes it.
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

/** Tells the other phone of it. Nobody has to wait: that phone also asks by itself. */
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

/** False where the request is still there: the next look at the list shows it again. */
export async function declineContactRequest(request: ContactRequest): Promise<boolean> {
  const owner = useAppStore.getState().user?.ovUserId ?? '';
  try {
    return (await respondToRequest(request, owner, 'rejected')).ok;
  } catch (error) {
    console.warn('[Contacts] request could not be declined', error);
    return false;
  }
}
