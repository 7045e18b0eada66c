import { linkedBusinesses } from '../../clients/book/colleagues';
import type { BrovikSubletOffer } from '../../records/work/subletOffers';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';

type Sides = Pick<
  BrovikSubletOffer,
  'originBusinessUid' | 'originShopId' | 'receivingBusinessUid' | 'receivingShopId'
>;

/** Returns what names the business at the other end of a sublet or an offer: "To Zuma Kaftans". */
export function usePeer(): (sides: Sides) => string {
  const { me } = useWorkspace();
  const partners = useSlice(linkedBusinesses, (now) => now.businessColleagues);
  const nameOf = (uid: string, shopId: string) =>
    partners.find((each) => each.authoritativeBusinessUid === uid)?.businessName || shopId;
  return (sides) =>
    sides.originBusinessUid === me
      ? `To ${nameOf(sides.receivingBusinessUid, sides.receivingShopId)}`
      : `From ${nameOf(sides.originBusinessUid, sides.originShopId)}`;
}
