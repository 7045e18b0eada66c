/*
 * Two pages of fixed wording for areas that have no data to show.
 */
import { Text } from '@/ui/Text';
import { openDestination } from '../../workspace/desk';
import { Empty, Heading, PanelCard } from '../../workspace/screens/kit';
import { useDesk } from '../../workspace/screens/useDesk';

/**
 * The desk is needed only for the way out to Discover; no listings are read from it.
 */
export function Marketplace() {
  const desk = useDesk();
  return (
    <>
      <Heading title="Marketplace" subtitle="Products and services from business providers." />
      <Empty
        icon="storefront-outline"
        title="Marketplace not available yet"
        detail="Product and service listings are not yet available in this workspace. Explore business profiles in Discover."
        action="Open Discover"
        onPress={() => openDestination(desk, 'Discover')}
      />
    </>
  );
}

/**
 * It takes no props and uses no hooks, so it looks the same for everyone. The wording states
 * limits on what is shown and done with money, and must change together with any figures added
 * here.
 */
export const Finance = () => (
  <PanelCard>
    <Text variant="strong">Finance · Cofra & Ledmor</Text>
    <Text variant="note" color="mutedText">
      Financial state will only be shown after the Cofra-authoritative read contract is connected.
      Kelbo cannot move funds or certify holds.
    </Text>
  </PanelCard>
);
