/*
 * Asks the person before one contact gets or loses access to one card. Both functions return as
 * soon as the question is on screen; the work waits in a closure that only the confirming button
 * passes to attempt. A failure there becomes the message of the sharing store, and the closing
 * alert is skipped.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import type { BcgCardRecord } from '@/contract/cards/records';
import { contactSharingStatus, grantInternalCard, revokeInternalCard } from '../service/sharing';
import type { CardContact, CardSharing } from './cardSharing';

/** Lets a contact open the card inside the app, once the person agrees. */
export function confirmGrant(
  { attempt }: CardSharing,
  card: BcgCardRecord,
  { ovUserId, name }: CardContact,
): void {
  const grant = async () => {
    // Asked after the tap and not when the question opens, so the grant rests on the status at
    // that moment.
    const { contact } = await contactSharingStatus(ovUserId);
    // Case doesn't matter, so "ACCEPTED" passes. A missing contact or status gives undefined and
    // is refused.
    if (contact?.status?.toLowerCase() !== 'accepted') {
      throw new Error(
        'This contact is not confirmed as accepted. Internal card access is available only to accepted contacts.',
      );
    }
    await grantInternalCard(card.id, ovUserId);
    brovikAlertAlert(
      'Card access granted',
      `${name} can retrieve this published card inside Orvanta. This does not prove the recipient opened, saved or accepted it. No contact request was sent.`,
    );
  };
  brovikAlertAlert(
    'Share published card?',
    `Allow ${name} to view ${card.title || 'your card'} inside Orvanta? This does not add or request a contact.`,
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Grant card access', onPress: () => void attempt(grant) },
    ],
  );
}

export function confirmWithdrawal(
  { attempt }: CardSharing,
  card: BcgCardRecord,
  { ovUserId, name }: CardContact,
): void {
  const withdraw = async () => {
    // Awaited before the alert, so a rejected request is not reported as a withdrawal.
    await revokeInternalCard(card.id, ovUserId);
    brovikAlertAlert(
      'Access revoked',
      'Further authorized retrieval was revoked; previously exported copies remain.',
    );
  };
  brovikAlertAlert(
    'Revoke this card access?',
    `Revoke ${name}’s permission for this card? Previously saved copies cannot be erased.`,
    [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Revoke', style: 'destructive', onPress: () => void attempt(withdraw) },
    ],
  );
}
