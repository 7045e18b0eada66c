/*
 * Handles the business cards that a client has received: accepting one stores a finished
 * handshake, deleting one just discards it. Either way the card leaves the inbox and then the list
 * in the tailors slice. Accepting also tells the business and reloads the tailors, so that the new
 * connection shows up.
 */
import { failureOf } from '@/base/failure';
import { useAppStore } from '@/store/appStore';
import {
  type BrovikReceivedBusinessCard,
  deleteBusinessCardInbox,
  upsertBusinessHandshake,
} from '../../records/people/handshakes';
import { workspaceAlert } from '../../workspace/alerts';
import { sendBrovikPush } from '../../workspace/telling/pushes';
import type { Workspace } from '../../workspace/workspace.types';
import { reloadTailors, tailors } from './tailors';

/**
 * Changes only the list in memory. Both callers deal with the stored inbox first.
 */
const withoutCard = (workspace: Workspace, cardId: string) =>
  tailors.change(workspace, ({ receivedBusinessCards }) => ({
    receivedBusinessCards: receivedBusinessCards.filter(({ id }) => id !== cardId),
  }));

/** Connects the client with the business. The server enters them into its book, and lets them follow it. */
export async function acceptBusinessCard(
  workspace: Workspace,
  card: BrovikReceivedBusinessCard,
): Promise<void> {
  const { me } = workspace;
  const { id, businessUid, shopId, businessName, messageId } = card;
  const { user } = useAppStore.getState();
  const name = user?.name || user?.phone || 'Orvanta Client';
  const { businessPhone, businessAddress, businessLogoUri } = card;
  const described = { businessName, businessPhone, businessAddress, businessLogoUri };
  try {
    // Thrown inside the try so that it ends in the same alert as a failed write, with the card
    // still in the list.
    if (!businessUid) {
      throw new Error('This Business Card has no valid tailor identity. It cannot be saved.');
    }
    // Stored as accepted at once, with no pending step: the business made the offer with its card,
    // and the client now agrees.
    const accepted = {
      ...described,
      tailorUid: businessUid,
      businessUid,
      clientUid: me,
      clientName: name,
      clientPhone: user?.phone,
      clientAvatar: user?.avatar,
      businessId: shopId,
      shopId,
      cardId: id,
      messageId,
      type: 'business_card',
      source: 'business_card',
      status: 'accepted',
      metadata: { acceptedAt: new Date().toISOString() },
    };
    // The id comes from the card, so accepting the same card again addresses the same handshake.
    // The prefix keeps it apart from the ids of requests that clients send.
    await upsertBusinessHandshake(`business-card:${id}`, accepted);
  } catch (error) {
    console.warn('[BrovikManagerNative] acceptBusinessCard failed', error);
    const { message } = failureOf(error, 'This card could not be saved.');
    workspaceAlert(workspace, 'info', 'Save Failed', message);
    return;
  }
  // The card has done its work. One that stays can be saved or deleted again.
  await deleteBusinessCardInbox(me, id).catch((error) =>
    console.warn('[acceptBusinessCard] inbox delete failed', error),
  );
  // Runs even if the inbox delete failed, because the handshake is stored by then and the card has
  // nothing left to offer.
  withoutCard(workspace, id);
  const message = `${businessName || 'Tailor'} has been saved to your Following list.`;
  workspaceAlert(workspace, 'success', 'Tailor Saved', message);
  // Not awaited, so the reload starts without waiting for the push.
  void sendBrovikPush(businessUid, 'brovik-business-card-accepted', id);
  await reloadTailors(workspace);
}

export async function deleteReceivedBusinessCard(
  workspace: Workspace,
  card: BrovikReceivedBusinessCard,
): Promise<void> {
  // Here a failed delete ends the step and the card stays listed, unlike after accepting, where
  // the delete is only the tidying up.
  try {
    await deleteBusinessCardInbox(workspace.me, card.id);
  } catch (error) {
    console.warn('[BrovikManagerNative] deleteReceivedBusinessCard failed', error);
    const { message } = failureOf(error, 'This card could not be deleted.');
    workspaceAlert(workspace, 'info', 'Delete Failed', message);
    return;
  }
  withoutCard(workspace, card.id);
  const name = card.businessName || 'Business card';
  workspaceAlert(workspace, 'success', 'Card Deleted', `${name} was removed from Received Cards.`);
}
