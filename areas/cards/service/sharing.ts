import type { CardSide } from '@/contract/cards/document';
import { type BcgCardRecord, type BcgCardRequest, mostImageBytes } from '@/contract/cards/records';
import { mediaTypeOf } from './images';
import { ask, checkCardId, request, requireSuccess } from './transport';

const contactPath = (contactId: string) => `/v1/contacts/${checkCardId(contactId)}/card`;
const permissionsPath = (cardId: string) => `/v1/cards/${checkCardId(cardId)}/permissions`;

/** Lets a contact see a published card. */
export const grantInternalCard = async (cardId: string, granteeId: string) =>
  request(permissionsPath(cardId), 'POST', { granteeId: checkCardId(granteeId) });

export const revokeInternalCard = async (cardId: string, granteeId: string) =>
  request(`${permissionsPath(cardId)}/${checkCardId(granteeId)}/revoke`, 'POST', {});

/** Cards can be shared while the status is "accepted". */
export const contactSharingStatus = async (contactId: string) =>
  request<{ contact?: { status?: string } }>(
    `/v1/integrations/contacts/${checkCardId(contactId)}/status`,
  );

/** The card that a contact shares with the person, or null. */
export async function receivedCard(contactId: string): Promise<{ card: BcgCardRecord | null }> {
  const response = await ask(contactPath(contactId));
  if (response.status === 404) return { card: null };
  return (await requireSuccess(response)).json();
}

const pngSignature = [137, 80, 78, 71, 13, 10, 26, 10];

export async function receivedCardPng(contactId: string, side: CardSide): Promise<Uint8Array> {
  const wish = { method: 'POST', body: { format: 'png', side } };
  const response = await requireSuccess(await ask(`${contactPath(contactId)}/export-file`, wish));
  if (mediaTypeOf(response) !== 'image/png') throw new Error('Invalid received card image');
  const bytes = new Uint8Array(await response.arrayBuffer());
  const isPng = pngSignature.every((value, place) => bytes[place] === value);
  if (!isPng || bytes.length > mostImageBytes) {
    throw new Error('Received card file failed integrity validation');
  }
  return bytes;
}

export const listBcgCardRequests = (role: 'incoming' | 'outgoing') =>
  request<{ requests?: BcgCardRequest[] }>(`/v1/card-requests?role=${role}`);

export const createBcgCardRequest = async (recipientId: string) =>
  request<{ request: BcgCardRequest }>('/v1/card-requests', 'POST', {
    recipientId: checkCardId(recipientId),
  });

/** The one who was asked accepts with a card or declines; the one who asked may cancel. */
export async function respondBcgCardRequest(
  requestId: string,
  action: 'accept' | 'decline' | 'cancel',
  cardId = '',
): Promise<void> {
  const body = action === 'accept' ? { cardId: checkCardId(cardId) } : {};
  await request(`/v1/card-requests/${checkCardId(requestId)}/${action}`, 'POST', body);
}
