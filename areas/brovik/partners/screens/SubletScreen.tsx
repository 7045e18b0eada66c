/*
 * Picks one of four views for the Sublet tab from what subletDesk holds. The desk keeps only ids.
 * They are looked up in three places: the sublets slice, the desk's own offers and the orders
 * slice. The first match decides the view: a running sublet, then an offer under negotiation, then
 * a form for a new offer. With no match the list page appears, headed by the identity card, which
 * reads the business slice and the signed-in user.
 */
import { StyleSheet, View } from 'react-native';

import { useAppStore } from '@/store/appStore';
import { Avatar } from '@/ui/Avatar';
import { Badge } from '@/ui/Badge';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { orders } from '../../orders/orders';
import { business, businessLoader } from '../../workspace/business/business';
import { useIsKnown } from '../../workspace/screens/useIsKnown';
import { useSlice } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { subletDesk } from '../subletDesk';
import { sublets } from '../sublets';
import { LinkedBusinesses } from './LinkedBusinesses';
import { OfferForm } from './OfferForm';
import { SubletSections } from './Sections';
import { SubletDetail } from './SubletDetail';
import { SubletNegotiationView } from './SubletNegotiationView';

/** Work that businesses give to each other. */
export function SubletScreen() {
  const desk = useSlice(subletDesk, (now) => now);
  const all = useSlice(sublets, (now) => now.sublets);
  const jobs = useSlice(orders, (now) => now.orders);
  // An id whose record isn't loaded finds nothing, so the screen falls through to the next view
  // and switches by itself once the record arrives.
  const sublet = all.find(({ id }) => id === desk.openSubletId);
  const offer = desk.subletOffers.find(({ id }) => id === desk.openOfferId);
  const order = jobs.find(({ id }) => id === desk.parentOrderId);
  // The order of these checks matters: a notice can open a sublet and its offer at once, and the
  // work then wins over the negotiation. The order form comes last, which is why
  // pickOrderForSublet clears both open ids before it sets parentOrderId.
  if (sublet) return <SubletDetail sublet={sublet} />;
  if (offer) return <SubletNegotiationView offer={offer} />;
  if (order) return <OfferForm order={order} />;
  return (
    <WorkspacePage>
      <View>
        <Text variant="overline" color="accent">
          B2B Production Collaboration
        </Text>
        <Text variant="title">Sublet</Text>
        <Text variant="note" color="mutedText">
          Delegate production work between registered Brovik Manager T/B businesses.
        </Text>
      </View>
      <Identity />
      <LinkedBusinesses />
      <SubletSections />
    </WorkspacePage>
  );
}

/** As whom the person takes part. */
function Identity() {
  const { businessName, stableShopId, businessLogoUri } = useSlice(business, (now) => now);
  const user = useAppStore((now) => now.user);
  const ownerName = (user?.display_name ?? user?.name ?? '').trim();
  const isComplete = Boolean(businessName && stableShopId);
  // A name and an id at hand count as known even before the loader has reported. Until then the
  // card says "Not loaded yet" and shows no badge, so a profile still on its way isn't called
  // incomplete.
  const isKnown = useIsKnown([businessLoader]) || isComplete;
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <Avatar name={businessName} icon="storefront-outline" uri={businessLogoUri} size={52} />
        <View style={styles.fill}>
          <Text variant="caption" color="mutedText">
            Registered T/B Identity
          </Text>
          <Text variant="strong">
            {businessName || (isKnown ? 'Business profile incomplete' : 'Not loaded yet')}
          </Text>
          {stableShopId !== '' && (
            <Text variant="note" color="mutedText">
              {stableShopId}
            </Text>
          )}
          {ownerName !== '' && (
            <Text variant="note" color="mutedText">
              Represented by {ownerName}
            </Text>
          )}
          {isKnown && (
            <View style={styles.state}>
              <Badge
                label={isComplete ? 'T/B READY' : 'INCOMPLETE'}
                tone={isComplete ? 'accent' : 'danger'}
              />
            </View>
          )}
        </View>
      </View>
      <Text variant="note" color="mutedText">
        Sublet uses this existing Brovik Manager T/B credential. No separate Shop, owner or Sublet
        business identity is created.
      </Text>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.small },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  fill: { flex: 1 },
  state: { alignSelf: 'flex-start', marginTop: spacing.tiny },
});
