/*
 * Shows one business of the person: its review badge, the policy updates still outstanding, a tab
 * of details and, where allowed, its routing settings. The selection supplies just an id, and the
 * record is looked up in the desk's state at each render, so reloaded data shows without selecting
 * again. The chosen tab and the business whose workflow is open live in the store from
 * `ownBusinessPanels`, not in the components.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { inWords, shortIds } from '@/base/inWords';
import { countryWithCode } from '@/contract/countries';
import { isOutstanding } from '@/contract/kelbo/ownBusinesses';
import { Button } from '@/ui/Button';
import { Pill } from '@/ui/records/Pill';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { nameOf } from '../../network/matches';
import { KelboRoutingSettings } from '../../network/screens/KelboRoutingSettings';
import { KELBO_REGISTRATION_ENABLED } from '../../service/kelboService';
import { select } from '../../workspace/desk';
import { getKelboDashboardReviewState } from '../../workspace/reviewState';
import { Loaded, PanelCard, TintedIcon } from '../../workspace/screens/kit';
import { useDesk, useDeskState } from '../../workspace/screens/useDesk';
import { closeOwnBusiness, ownBusinessPanels, ownedBy, panelTabs } from '../ownBusinesses';
import { ownBusinessTabs, type PanelProps } from './ownBusinessTabs';
import { reviewLooks } from './reviewLooks';

/** A business of the person: what it is, who acts for it, and where its enquiries go. */
export function OwnBusinessPanel({ selection }: { selection: { data: { id: string } } }) {
  const desk = useDesk();
  const businesses = useDeskState((now) => now.ownBusinesses);
  const tab = useStore(ownBusinessPanels(desk), (now) => now.tab);
  // The id is looked up in what `ownedBy` returns for the current user, not in the desk's whole
  // list. An id outside that result ends in the `Loaded` branch below, even if the desk holds the
  // record.
  const business = ownedBy(desk.workspace.kelbo.userId, businesses).find(
    ({ id }) => id === selection.data.id,
  );
  // After a failed load: this offers another try.
  if (!business) return <Loaded section="Business Profile">{null}</Loaded>;
  // The capital letter matters, as JSX takes a lower-case name for a native element. Each name in
  // `panelTabs` needs its entry in `ownBusinessTabs`, or selecting it would leave nothing to
  // render and React would throw.
  const Tab = ownBusinessTabs[tab];
  const { badge, color } = reviewLooks[getKelboDashboardReviewState(business)];
  return (
    <>
      <Text variant="note" color="mutedText">
        {'Settings  /  Business Profile'}
      </Text>
      <PanelCard>
        <View style={styles.head}>
          <TintedIcon icon="business-outline" />
          <View style={styles.fill}>
            <Text variant="heading">{nameOf(business)}</Text>
            <Text variant="note" color="mutedText">
              {`${business.category} · ${countryWithCode(business.country_code)}`}
            </Text>
          </View>
          <Pill label={badge} color={color} />
        </View>
        <Text variant="caption" color="mutedText">
          {`Business ID · ${shortIds(business.id)}`}
        </Text>
      </PanelCard>
      <OutstandingUpdates business={business} />
      <Segments
        segments={panelTabs.map((value) => ({ value, label: value }))}
        selected={tab}
        onSelect={(next) => ownBusinessPanels(desk).setState({ tab: next })}
      />
      <PanelCard>
        <Tab business={business} />
      </PanelCard>
      <Workflow business={business} />
      <Button
        kind="outlined"
        label="Back to Business Profile"
        onPress={() => closeOwnBusiness(desk)}
      />
    </>
  );
}

/**
 * The button selects the same business again with `isUpdating` set. `RegistrationCover` reads that
 * flag to show the registration page even for an approved business, whose selection would
 * otherwise lead back to this panel.
 */
function OutstandingUpdates({ business: { id, policy_updates } }: PanelProps) {
  const colors = useColors();
  const desk = useDesk();
  const outstanding = policy_updates.filter(isOutstanding);
  if (outstanding.length === 0) return null;
  // Changes only the button's label. Two submitted updates give "View submitted update"; one
  // submitted and one required give "Complete registration update". `every` is also true of an
  // empty list, but that case has returned above.
  const isAnswered = outstanding.every(({ status }) => status === 'submitted');
  return (
    <PanelCard style={{ borderWidth: 1, borderColor: colors.pending }}>
      <Text variant="strong" color="pending">
        Business Registration update required
      </Text>
      <Text variant="note" color="softText">
        Halvern has added new registration requirements. Add the new information to this existing
        registration. Your original approval or review history is preserved.
      </Text>
      {outstanding.map((update) => (
        <Text key={update.id} variant="label">
          {`Policy v${update.policy_version} · ${update.title} · ${inWords(update.status)}`}
        </Text>
      ))}
      {KELBO_REGISTRATION_ENABLED && (
        <Button
          compact
          label={isAnswered ? 'View submitted update' : 'Complete registration update'}
          onPress={() => select(desk, { kind: 'own-business', data: { id }, isUpdating: true })}
        />
      )}
    </PanelCard>
  );
}

/**
 * Only these levels offer the workflow card, so a new level stays without it until it is added
 * here.
 */
const verifiedLevels = ['identity-verified', 'business-verified', 'enhanced-verified'];

/**
 * Opens and closes the routing settings of one business. The `key` on the settings gives each
 * business a fresh instance, so that local state of one isn't carried over to the next.
 */
function Workflow({ business: { id, verification_level } }: PanelProps) {
  const desk = useDesk();
  const panels = ownBusinessPanels(desk);
  // `workflowOf` holds a single id, so opening one business's settings closes those of another.
  // Selecting the comparison and not the id renders this card again only when its own answer
  // changes.
  const isOpen = useStore(panels, ({ workflowOf }) => workflowOf === id);
  const area = useStore(desk.workspace.store, ({ route }) => route.area);
  // Must stay below the hooks, as React needs the same ones to run at each render. All three
  // conditions have to hold for the card to show.
  if (area !== 'bn' || !desk.acting || !verifiedLevels.includes(verification_level)) return null;
  return (
    <PanelCard>
      <Text variant="strong">{'Workflow & Routing'}</Text>
      {isOpen && <KelboRoutingSettings key={id} businessId={id} />}
      <Button
        compact
        kind="outlined"
        label={isOpen ? 'Close workflow settings' : 'Manage queues and routes'}
        onPress={() => panels.setState({ workflowOf: isOpen ? '' : id })}
      />
    </PanelCard>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  fill: { flex: 1 },
});
