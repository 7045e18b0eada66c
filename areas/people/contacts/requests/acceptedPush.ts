import { type Fields, fieldsOf } from '@/base/fields';
import { useAppStore } from '@/store/appStore';
import { getRelationshipPolicy } from '../../relationships/relationshipService';
import { filledText } from '../contactRecords';
import { clearLocalContactDeleted, upsertLocalContact } from '../localContacts';
import { receiveAcceptedContactRequests } from './acceptedRequests';

/**
 * Adds the person named in a push as a contact, once the server confirms the relationship: anybody
 * may have sent the push. Never rejects.
 */
export async function persistAcceptedContactFromNotification(
  payload: unknown,
  receiverId = '',
): Promise<void> {
  const push = fieldsOf(payload);
  const receiver = (
    filledText(push, 'recipientOvUserId', 'toUid', 'recipientUid') || receiverId
  ).trim();
  const acceptor = filledText(push, 'acceptedByUid', 'fromUid').trim();
  // The server answers only about the signed-in person.
  if (!receiver || receiver !== useAppStore.getState().user?.ovUserId) return;
  try {
    if (acceptor && acceptor !== receiver) await storeConfirmed(receiver, acceptor, push);
  } catch (error) {
    console.warn('[Contacts] direct accepted-contact FCM persistence failed', error);
  }
  try {
    await receiveAcceptedContactRequests(receiver);
  } catch (error) {
    console.warn('[Contacts] accepted contact will be recovered on foreground', error);
  }
}

async function storeConfirmed(owner: string, acceptor: string, push: Fields): Promise<void> {
  const policy = await getRelationshipPolicy(acceptor);
  if (!policy.ok || policy.relationshipState !== 'active') return;
  // If this fails, `receiveAcceptedContactRequests` clears the mark.
  await clearLocalContactDeleted(owner, acceptor).catch(() => {});
  await upsertLocalContact(owner, {
    ovUserId: acceptor,
    name: filledText(push, 'acceptedByName', 'fromName'),
    phone: filledText(push, 'acceptedByPhone', 'fromPhone'),
    avatar: filledText(push, 'acceptedByAvatar', 'fromAvatar'),
    source: 'orvanta_contact_acceptance_fcm',
    localMetadata: { acceptedAt: Date.now(), notificationRecovered: true },
  });
}
