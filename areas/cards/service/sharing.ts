import { keyedQueue } from '@/base/async';
import type { CardSide } from '@/contract/cards/document';
import * as paths from '@/contract/cards/paths';
import { type BcgContactCard, mostImageBytes } from '@/contract/cards/records';
import { ServerRefusal } from '@/server/requestErrors';
import { askCards, checkCardId } from './transport';

/** Lets a contact see a published card. */
export const grantInternalCard = async (id: string, granteeId: string) =>
  askCards(paths.grantCard, { id, granteeId: checkCardId(granteeId) });

export const revokeInternalCard = (id: string, granteeId: string) =>
  askCards(paths.revokeGrant, { id, granteeId });

export const cardInvitations = (id: string) => askCards(paths.cardInvitations, { id });

export const linkInvitation = (id: string, invitationId: string) =>
  askCards(paths.linkInvitation, { id, invitationId });

/** Cards can be shared while the status is "accepted". */
export const contactSharingStatus = (id: string) => askCards(paths.contactStatus, { id });

/** The card that a contact shares with the person, or null. */
export const receivedCard = (id: string): Promise<{ card: BcgContactCard | null }> =>
  askCards(paths.contactCard, { id }).catch((error) => {
    if (error instanceof ServerRefusal && error.status === 404) return { card: null };
    throw error;
  });

const pngSignature = [137, 80, 78, 71, 13, 10, 26, 10];

const enqueue = keyedQueue();

/** One after another: the server refuses somebody for whom many cards wait to be drawn. */
export const receivedCardPng = (id: string, side: CardSide): Promise<Uint8Array> =>
  enqueue('', () => loadPng(id, side));

async function loadPng(id: string, side: CardSide): Promise<Uint8Array> {
  const { bytes, type } = await askCards(paths.contactCardFile, { id, format: 'png', side });
  if (type !== 'image/png') throw new Error('Invalid received card image');
  const isPng = pngSignature.every((value, index) => bytes[index] === value);
  if (!isPng || bytes.length > mostImageBytes) {
    throw new Error('Received card file failed integrity validation');
  }
  return bytes;
}

export const listBcgCardRequests = (role: 'incoming' | 'outgoing') =>
  askCards(paths.cardRequests, { role });

export const createBcgCardRequest = async (recipientId: string) =>
  askCards(paths.createCardRequest, { recipientId: checkCardId(recipientId) });

/** The one who was asked accepts with a card or declines; the one who asked may cancel. */
export async function respondBcgCardRequest(
  id: string,
  action: 'accept' | 'decline' | 'cancel',
  cardId = '',
): Promise<void> {
  if (action === 'accept') {
    await askCards(paths.acceptCardRequest, { id, cardId: checkCardId(cardId) });
  } else {
    const path = action === 'decline' ? paths.declineCardRequest : paths.cancelCardRequest;
    await askCards(path, { id });
  }
}
