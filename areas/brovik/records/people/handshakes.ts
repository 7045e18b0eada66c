/*
 * Reads and writes one table through two pairs of maps. Handshakes go in by `handshakeRow` and
 * come out by `handshake`, with the clients' present avatars laid over them; cards go in by
 * `receivedCardRow`, which builds on the first, and come out by `receivedCard`. Cards have a
 * prefix in their id, but the lists choose by person and status and not by that prefix. Therefore
 * the status that is written decides in which list a row turns up.
 */
import { type Fields, fieldsOf } from '@/base/fields';
import { sharedPicture } from '@/server/storageDownloads';
import {
  columnsEach,
  filled,
  isoNow,
  mapFields,
  objectIn,
  type RecordOf,
} from '../mapping/choices';
import { listRows, removeRow, saveRow } from '../mapping/rows';
import { withAvatars } from './avatars';

/** Requests of clients to businesses, and the cards that businesses have given to clients. */
const table = 'brovik_business_handshakes';

/**
 * The queries here depend on these words: `pending_business_acceptance` waits for the business,
 * `delivered` and `pending_client_acceptance` are cards in the client's inbox, and `accepted`
 * means connected. Nothing here checks which status may follow which.
 */
type BrovikHandshakeStatus =
  | 'pending'
  | 'pending_business_acceptance'
  | 'pending_client_acceptance'
  | 'delivered'
  | 'accepted'
  | 'declined';

const handshake = {
  id: filled('id').or(''),
  status: filled<BrovikHandshakeStatus>('status').or<BrovikHandshakeStatus>('pending'),
  tailorUid: filled('tailor_uid', 'business_uid').or(''),
  businessUid: filled('business_uid', 'tailor_uid').or(''),
  clientUid: filled('client_uid').or(''),
  clientName: filled('client_name').or(''),
  clientPhone: filled('client_phone').or(''),
  clientAvatar: filled('client_avatar').change(sharedPicture),
  conversationId: filled('conversation_id').or(''),
  businessId: filled('business_id', 'shop_id').or(''),
  businessName: filled('business_name').or(''),
  businessPhone: filled('business_phone').or(''),
  businessLogoUri: filled('business_logo_uri').change(sharedPicture),
  businessAddress: filled('business_address').or(''),
  shopId: filled('shop_id', 'business_id').or(''),
  cardId: filled('card_id').or(''),
  messageId: filled('message_id').or(''),
  type: filled('type'),
  source: filled('source'),
  metadata: objectIn('metadata').or({}),
  createdAt: filled('created_at'),
  updatedAt: filled('updated_at'),
};

export type BrovikBusinessHandshake = RecordOf<typeof handshake>;

const handshakeOf = (row: Fields): BrovikBusinessHandshake => mapFields(handshake, row);

/**
 * Without a status the row gets `pending`, so an input that leaves it out would take an accepted
 * handshake back to the start.
 */
const handshakeRow = {
  ...columnsEach('tailorUid businessUid clientUid clientName clientPhone clientAvatar', filled),
  ...columnsEach('conversationId businessId businessName businessPhone businessLogoUri', filled),
  ...columnsEach('businessAddress shopId cardId messageId type source', filled),
  status: filled('status').or('pending'),
  metadata: objectIn('metadata').or({}),
  updated_at: isoNow,
};

/**
 * The stored `client_avatar` is the fallback: it remains where no current picture is found.
 */
async function listHandshakes(where: Fields, limit: number): Promise<BrovikBusinessHandshake[]> {
  const rows = await listRows(table, { where, newest: 'updated_at', limit });
  const found = rows.map(handshakeOf);
  return withAvatars(
    found,
    ({ clientUid }) => clientUid,
    (avatar) => ({ clientAvatar: avatar }),
  );
}

/**
 * Has no condition on the status, so declined handshakes and rows of cards for this client are
 * listed too.
 */
export const listClientBusinessHandshakes = (clientUid: string, limit = 50) =>
  listHandshakes({ client_uid: clientUid }, limit);

export async function areConnected(clientUid: string, businessUid: string): Promise<boolean> {
  // One accepted row is enough, however many others the two have, hence the limit of 1.
  const where = { client_uid: clientUid, business_uid: businessUid, status: 'accepted' };
  return (await listRows(table, { where, limit: 1 })).length > 0;
}

/** The clients who wait for this business's answer. */
export const listPendingBusinessHandshakes = (businessUid: string, limit = 50) =>
  listHandshakes({ business_uid: businessUid, status: 'pending_business_acceptance' }, limit);

/** Writes every column: to change one field, hand over the whole handshake. */
export const upsertBusinessHandshake = async (
  id: string,
  input: Fields = {},
): Promise<Fields | null> =>
  id ? saveRow(table, { ...mapFields(handshakeRow, input), id }) : null;

/**
 * Names with a dot are looked up in the row's `metadata`, which `receivedCardOf` hands over.
 * `phone` repeats `businessPhone`, and `cardImageUri` repeats the logo, from the same columns.
 */
const receivedCard = {
  id: filled('id').or(''),
  messageId: filled('message_id'),
  status: filled('status').or('received'),
  businessName: filled('business_name').or(''),
  businessPhone: filled('business_phone').or(''),
  phone: filled('business_phone').or(''),
  businessCategory: filled('.businessCategory', '.business_category').or(''),
  businessAddress: filled('business_address').or(''),
  businessLogoUri: filled('business_logo_uri').change(sharedPicture),
  businessInitial: filled('.businessInitial', '.business_initial').or(''),
  shopId: filled('shop_id').or(''),
  /** The client who holds the card. */
  ownerUid: filled('client_uid').or(''),
  senderUid: filled('tailor_uid', 'business_uid').or(''),
  businessUid: filled('business_uid', 'tailor_uid').or(''),
  cardImageUri: filled('business_logo_uri').change(sharedPicture),
  receivedAt: filled('created_at'),
};

export type BrovikReceivedBusinessCard = RecordOf<typeof receivedCard>;

const receivedCardOf = (row: Fields): BrovikReceivedBusinessCard =>
  mapFields(receivedCard, row, fieldsOf(row.metadata));

export async function listReceivedBusinessCards(
  clientUid: string,
  limit = 50,
): Promise<BrovikReceivedBusinessCard[]> {
  // A card leaves this list once its status is something else, such as `accepted` or `declined`.
  const status = ['delivered', 'pending_client_acceptance'];
  const where = { client_uid: clientUid, status };
  return (await listRows(table, { where, newest: 'updated_at', limit })).map(receivedCardOf);
}

/**
 * Keeps the ids of cards apart from those of handshakes in the same table: card k7 has the row
 * business-card:k7.
 */
const cardPrefix = 'business-card:';

/**
 * Cards may name their business in any of these ways. The one that is found fills both uid columns
 * of the row.
 */
const sender = filled(
  ...['senderUid', 'sender_uid', 'tailorUid', 'tailor_uid', 'businessUid', 'business_uid'],
);

/**
 * The entries after the spread replace those of `handshakeRow`, so the order matters. `type` has
 * no names to look up and is therefore `business_card` whatever the card says. The default
 * `delivered` is what puts a new card into `listReceivedBusinessCards`.
 */
const receivedCardRow = {
  ...handshakeRow,
  tailor_uid: sender,
  business_uid: sender,
  business_id: filled('businessId', 'business_id', 'shopId', 'shop_id'),
  type: filled().or('business_card'),
  source: filled('source').or('business_card'),
  status: filled('status').or('delivered'),
};

export async function upsertBusinessCardInbox(
  clientUid: string,
  cardId: string,
  card: Fields = {},
): Promise<Fields | null> {
  if (!clientUid || !cardId) return null;
  // The arguments come after the mapped card, so its own `id` or `clientUid` can't redirect the
  // row. A card without `metadata` is stored whole in that column, which is where `receivedCard`
  // finds fields without a column, such as `businessCategory`. A card with `metadata` must have
  // them in there.
  return saveRow(table, {
    ...mapFields(receivedCardRow, card),
    id: cardPrefix + cardId,
    client_uid: clientUid,
    card_id: cardId,
    metadata: card.metadata || card,
  });
}

/** Takes the id of the card, or that of its row. */
export async function deleteBusinessCardInbox(clientUid: string, cardId: string): Promise<void> {
  if (!cardId) return;
  // Both k7 and business-card:k7 lead to the same row, as the prefix is added only where it is
  // missing.
  const id = cardId.startsWith(cardPrefix) ? cardId : cardPrefix + cardId;
  // The client is part of the condition, so a card's id alone doesn't remove a row that belongs to
  // another client.
  await removeRow(table, { id, client_uid: clientUid });
}
