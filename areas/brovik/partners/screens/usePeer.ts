import { linkedBusinesses } from '../../clients/book/colleagues';
import type { BrovikSubletOffer } from '../../records/work/subletOffers';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';

type Sides = Pick<
  BrovikSubletOffer,
  'b2bRelationshipId' | 'originBusinessUid' | 'originShopId' | 'receivingShopId'
>;

/** Returns what names the business at the other end of a sublet or an offer: "To Zuma Kaftans". */
export function usePeer(): (sides: Sides) => string {
  const { me } = useWorkspace();
  const names = useSlice(linkedBusinesses, (now) => now.partnerNames);
  return ({ b2bRelationshipId: id, originBusinessUid, originShopId, receivingShopId }) =>
    originBusinessUid === me
      ? `To ${names[id] || receivingShopId || 'Registered T/B'}`
      : `From ${names[id] || originShopId || 'Registered T/B'}`;
}
