import type { Fields } from '@/base/fields';
import { requireCanonicalUuid } from '../mapping/canonicalUuid';
import { mapFields, type RecordOf, sameNames } from '../mapping/choices';
import { findRow, listRows } from '../mapping/rows';

/** Links between two businesses, which let one give work to the other. */
export const partnershipsTable = 'brovik_b2b_relationships';

export type BrovikB2BRelationshipStatus = 'pending' | 'active' | 'declined' | 'suspended' | 'ended';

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

export const relationshipOf = (row: Fields): BrovikB2BRelationship => mapFields(relationship, row);

export async function getB2BRelationshipBetween(
  businessUidA: string,
  businessUidB: string,
): Promise<BrovikB2BRelationship | null> {
  const pair = [
    requireCanonicalUuid(businessUidA, 'businessUidA'),
    requireCanonicalUuid(businessUidB, 'businessUidB'),
  ];
  if (pair[0] === pair[1]) return null;
  const pair_key = pair.sort().join(':');
  const row = await findRow(partnershipsTable, { where: { pair_key } });
  return row && relationshipOf(row);
}

export async function listB2BRelationshipsForBusiness(
  businessUid: string,
  limit = 200,
): Promise<BrovikB2BRelationship[]> {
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
