/*
 * Lists, requests and moves the links between pairs of businesses. A request puts the two uids
 * into a fixed order, so that it makes the same row whichever side asks, and saves it as pending.
 * The other changes go through one helper that sends a new status for a link's id. Rows from the
 * table pass through one mapping before they reach a caller.
 */
import type { Fields } from '@/base/fields';
import { requireCanonicalUuid } from '../mapping/canonicalUuid';
import { mapFields, type RecordOf, sameNames } from '../mapping/choices';
import { changeRow, listRows, saveRow } from '../mapping/rows';

/** Links between two businesses, which let one give work to the other. */
const partnershipsTable = 'brovik_b2b_relationships';

/**
 * A request writes 'pending'; the four exported moves at the end write the others. No move leads
 * back to 'pending'.
 */
type BrovikB2BRelationshipStatus = 'pending' | 'active' | 'declined' | 'suspended' | 'ended';

/**
 * The values give the defaults and also the types of the record. The cast on status is needed so
 * that its type is the whole union and not a plain string.
 */
const relationship = sameNames({
  id: '',
  businessAUid: '',
  businessBUid: '',
  businessAShopId: '',
  businessBShopId: '',
  initiatorUid: '',
  recipientUid: '',
  status: 'pending' as BrovikB2BRelationshipStatus,
  requestedAt: null,
  acceptedAt: null,
  acceptedByUid: '',
  declinedAt: null,
  declinedByUid: '',
  suspendedAt: null,
  endedAt: null,
  lastStatusChangedByUid: '',
  createdAt: null,
  updatedAt: null,
});

export type BrovikB2BRelationship = RecordOf<typeof relationship>;

const relationshipOf = (row: Fields): BrovikB2BRelationship => mapFields(relationship, row);

export async function listB2BRelationshipsForBusiness(
  businessUid: string,
  limit = 200,
): Promise<BrovikB2BRelationship[]> {
  // A business may stand on either side of a link, so both columns are searched. The limit is
  // capped: 200 stays 200, but 800 becomes 500.
  const rows = await listRows(partnershipsTable, {
    either: {
      columns: ['business_a_uid', 'business_b_uid'],
      is: requireCanonicalUuid(businessUid, 'businessUid'),
    },
    newest: 'updated_at',
    limit: Math.min(limit, 500),
  });
  return rows.map(relationshipOf);
}

interface B2BRequest {
  initiatorUid: string;
  initiatorShopId: string;
  recipientUid: string;
  recipientShopId: string;
}

/** Returns the link that is there already, if it is active or waits for an answer. */
export async function requestB2BRelationship({
  initiatorUid,
  initiatorShopId,
  recipientUid,
  recipientShopId,
}: B2BRequest): Promise<BrovikB2BRelationship> {
  // Must come before the object below: two equal uids would fall together into one key there, and
  // high would be undefined.
  if (initiatorUid === recipientUid) {
    throw new Error('A T/B business cannot handshake with itself.');
  }
  // Keyed by uid so that each shop id stays with its business after sorting. If "b7" asks "a3",
  // low is "a3" and the id is B2B-a3-b7, the same as when "a3" asks "b7". Who asked is kept only
  // in initiator_uid and recipient_uid.
  const shops = { [initiatorUid]: initiatorShopId, [recipientUid]: recipientShopId };
  // The server keeps one link for each two businesses, and names them in this order.
  const [low, high] = Object.keys(shops).sort();
  const shopOf = (uid = '') => shops[uid]?.trim().toUpperCase();
  const now = new Date().toISOString();
  const row = {
    id: `B2B-${low}-${high}`,
    business_a_uid: low,
    business_b_uid: high,
    business_a_shop_id: shopOf(low),
    business_b_shop_id: shopOf(high),
    initiator_uid: initiatorUid,
    recipient_uid: recipientUid,
    status: 'pending',
    requested_at: now,
    updated_at: now,
    last_status_changed_by_uid: initiatorUid,
  };
  // The answer may be a link that was there before, so callers should read its status and
  // initiator and not assume their own request.
  return relationshipOf(await saveRow(partnershipsTable, row, 'pair_key'));
}

/** The server refuses, with words, what this business may not do or what comes too late. */
async function move(
  id: string,
  status: BrovikB2BRelationshipStatus,
): Promise<BrovikB2BRelationship> {
  // Only the status is sent. Times and uids such as acceptedAt and acceptedByUid are not set from
  // here.
  const row = await changeRow(partnershipsTable, { id }, { status });
  if (!row) throw new Error('B2B relationship not found.');
  return relationshipOf(row);
}

export const acceptB2BRelationship = (id: string) => move(id, 'active');
export const declineB2BRelationship = (id: string) => move(id, 'declined');
export const suspendB2BRelationship = (id: string) => move(id, 'suspended');
export const endB2BRelationship = (id: string) => move(id, 'ended');
