import { type Fields, fieldsOf } from '@/base/fields';
import { useAppStore } from '@/store/appStore';
import { getRelationshipPolicy } from '../../relationships/relationshipService';
import { filledText } from '../contactRecords';
import { clearLocalContactDeleted, upsertLocalContact } from '../localContacts';
import { receiveAcceptedContactRequests } from './acceptedRequests';

/**
 * Makes a contact of the person whom a push names, once the server confirms that the two are
 * connected: anybody may have sent the push. It never rejects.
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
  // The server confirms relationships of the signed-in person only.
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
  // A mark that stays is cleared when the acceptance itself is received.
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
