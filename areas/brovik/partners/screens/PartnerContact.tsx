/*
 * Finds the business at the other end of a sublet and offers its place and a way to write to it.
 * usePartner compares the user with the sublet's sides, and PartnerContact hands the result to
 * both of its children.
 */
import { StyleSheet } from 'react-native';

import { Card } from '@/ui/Card';
import { spacing } from '@/ui/theme';
import { linkedBusinesses } from '../../clients/book/colleagues';
import { BusinessPlace } from '../../clients/screens/BusinessPlace';
import { MessageButton } from '../../clients/screens/MessageButton';
import type { BrovikSublet } from '../../records/work/sublets';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { roleIn } from '../subletSteps';

/** The business at the other end of a sublet. What is done and owed is left to the two. */
export function usePartner(sublet: BrovikSublet) {
  const { me } = useWorkspace();
  const names = useSlice(linkedBusinesses, (now) => now.partnerNames);
  // Any role but 'origin' yields the originating business. The uid and the shop id are picked as a
  // pair so that they can't come from different sides.
  const [uid, shopId] =
    roleIn(me, sublet) === 'origin'
      ? [sublet.receivingBusinessUid, sublet.receivingShopId]
      : [sublet.originBusinessUid, sublet.originShopId];
  // The name is looked up by relationship, not by uid. An empty name counts as missing and falls
  // through to the shop id.
  return { uid, name: names[sublet.b2bRelationshipId] || shopId || 'Registered T/B' };
}

export function PartnerContact({ sublet }: { sublet: BrovikSublet }) {
  const partner = usePartner(sublet);
  return (
    <Card style={styles.card}>
      <BusinessPlace isInCard title="THE OTHER BUSINESS" {...partner} />
      <MessageButton partner={partner} />
    </Card>
  );
}

const styles = StyleSheet.create({ card: { gap: spacing.snug } });
