/*
 * Composes the home page of the network room: a header, notices about the person's own businesses,
 * the metrics, and short previews of the directory, the opportunities and the own businesses.
 * Everything is read from the desk state, and nothing is fetched here. Preferences decide which
 * previews appear, and Loaded wraps each of them under the name of its section. A press goes
 * through openDestination or openOwnBusinesses, and rows for one particular business select it
 * once that page has opened. Reviews and the business row share countIn, so both count by the same
 * review state.
 */
import { StyleSheet, View } from 'react-native';

import { countryWithCode } from '@/contract/countries';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing } from '@/ui/theme';
import { openDestination, openOwnBusinesses, select } from '../../workspace/desk';
import { getKelboDashboardReviewState } from '../../workspace/reviewState';
import { Empty, initials, Loaded, Row, Section, Surface } from '../../workspace/screens/kit';
import { useDesk, useDeskState, useIsKnown, usePreferences } from '../../workspace/screens/useDesk';
import { joined } from '../matches';
import { Metrics } from './Metrics';

/**
 * Upper limit for the directory and the opportunity board: of 5 businesses the first 3 are shown,
 * in the order of the list. The own businesses have a limit of 2, written at their slice, because
 * the Business Profile row already stands above them.
 */
const previews = 3;

/** The first page of Business & Networks. */
export function KelboNetworkHome() {
  // The desk is what the navigation calls act on; the lists to show come from useDeskState.
  const desk = useDesk();
  // The three switches hide previews only. Reviews stands outside them, so a notice about a
  // refused business appears even when "My businesses" is hidden. With all three off, a row
  // leading to Settings takes their place, so that there is a way to bring them back.
  const { dashboardVisibility: visible, compact } = usePreferences();
  const state = useDeskState((now) => now);
  // An empty directory or opportunity list gets an Empty panel. An empty ownBusinesses does not:
  // the Business Profile row remains and reads "0 approved · 0 owned records".
  const { opportunities, directory, ownBusinesses } = state;
  // Makes a handler for a destination, for use in onPress. The business rows call openDestination
  // directly instead, because they need its answer.
  const open = (destination: string) => () => openDestination(desk, destination, 'bn');
  // The result is returned, not dropped, because the rows of single businesses await it before
  // they select.
  const openProfile = () => openOwnBusinesses(desk);
  return (
    <View style={[styles.page, compact && styles.compact]}>
      <View style={styles.header}>
        <View style={styles.fill}>
          <Text variant="overline" color="mutedText">
            Your network
          </Text>
          <Text variant="title">Connect. Grow.</Text>
          <Text variant="note" color="mutedText">
            Find businesses and commercial opportunities.
          </Text>
          <Touchable onPress={open('Discover')} style={styles.link}>
            <Text variant="label" color="accent">
              Explore businesses
            </Text>
          </Touchable>
        </View>
        <Icon name="globe-outline" size={44} color="border" />
      </View>
      <Reviews />
      <Section title="Explore your market" />
      <Metrics />

      {visible.directory && (
        <>
          <Section title="Discover businesses" action="View directory" onPress={open('Discover')} />
          <Loaded section="Discover">
            {directory.length > 0 ? (
              <Surface>
                {directory.slice(0, previews).map((business, index) => (
                  <Row
                    key={business.id}
                    icon="business-outline"
                    divider={index > 0}
                    title={business.trading_name || business.legal_name || 'Business profile'}
                    detail={
                      joined(business.category, countryWithCode(business.country_code)) ||
                      'Verified business'
                    }
                    onPress={async () => {
                      // The page is opened first and the business selected after it, and only if
                      // the answer is truthy. If the move does not take place, the selection stays
                      // as it was and no profile is put on a page that was not reached.
                      if (await openDestination(desk, 'Discover', 'bn')) {
                        select(desk, { kind: 'profile', data: business });
                      }
                    }}
                  />
                ))}
              </Surface>
            ) : (
              <Empty
                icon="business-outline"
                title="No verified businesses returned"
                detail="Explore the directory when new business profiles become available."
                action="Open Discover"
                onPress={open('Discover')}
              />
            )}
          </Loaded>
        </>
      )}

      {visible.opportunities && (
        <>
          <Section title="Opportunity board" action="View all" onPress={open('Opportunities')} />
          <Loaded section="Opportunities">
            {opportunities.length > 0 ? (
              <Surface>
                {opportunities.slice(0, previews).map(({ id, title, category, status }, index) => (
                  <Row
                    key={id}
                    icon="briefcase-outline"
                    tint="pending"
                    divider={index > 0}
                    title={title || 'Opportunity'}
                    detail={joined(category, status)}
                    onPress={open('Opportunities')}
                  />
                ))}
              </Surface>
            ) : (
              <Empty
                icon="briefcase-outline"
                title="No open opportunities"
                detail="New commercial opportunities will appear here when available."
              />
            )}
          </Loaded>
        </>
      )}

      {visible.businesses && (
        <>
          <Section title="My businesses" action="Manage" onPress={openProfile} />
          <Loaded section="Business Profile">
            <Surface>
              <Row
                icon="shield-checkmark-outline"
                title="Business Profile"
                detail={`${countIn(ownBusinesses, ['approved'])} approved · ${ownBusinesses.length} owned records`}
                onPress={openProfile}
              />
              {ownBusinesses.slice(0, 2).map((business) => (
                <Row
                  key={business.id}
                  icon="business-outline"
                  divider
                  title={business.trading_name || business.legal_name}
                  detail={joined(
                    initials(business.legal_name),
                    business.category,
                    getKelboDashboardReviewState(business),
                  )}
                  onPress={async () => {
                    // The same order as for the directory: the selection waits for the page and is
                    // left out when opening it fails. The kind "own-business" marks the record as
                    // one of the person's own, where the directory uses "profile".
                    if (await openProfile()) {
                      select(desk, { kind: 'own-business', data: business });
                    }
                  }}
                />
              ))}
            </Surface>
          </Loaded>
        </>
      )}

      {!visible.directory && !visible.opportunities && !visible.businesses && (
        <Surface>
          <Row
            icon="options-outline"
            title="Customize your dashboard"
            detail="Restore hidden panels in Settings"
            onPress={open('Settings')}
          />
        </Surface>
      )}
    </View>
  );
}

/**
 * Taken from the function's own parameter, so countIn accepts exactly what the review state can be
 * worked out from and follows any change to it.
 */
type Reviewed = Parameters<typeof getKelboDashboardReviewState>[0];

/**
 * Counts the businesses whose review state is one of those given. With the states approved,
 * approved and pending, asking for "approved" gives 2. The type of the states comes from the
 * function's result, so a misspelt state does not compile.
 */
const countIn = (
  businesses: readonly Reviewed[],
  states: ReturnType<typeof getKelboDashboardReviewState>[],
) =>
  businesses.filter((business) => states.includes(getKelboDashboardReviewState(business))).length;

/** What the owner of a business has to know first. Nothing until it has loaded. */
function Reviews() {
  // The hooks in this component, including the one in the condition below, all run before the
  // early return. A hook added after it would be skipped in some renders, which React does not
  // allow.
  const desk = useDesk();
  const ownBusinesses = useDeskState((now) => now.ownBusinesses);
  // Until the section is known, the list says nothing reliable about the person's businesses, so
  // no count is taken from it.
  if (!useIsKnown('Business Profile')) return null;
  // These are the states that ask something of the owner. They share none with the waiting ones,
  // so a business is counted in one notice at most: rejected, suspended, pending and approved give
  // 2 here, 1 waiting, and the approved one appears in neither.
  const refused = countIn(ownBusinesses, [
    'corrections requested',
    'rejected',
    'suspended',
    'revoked',
  ]);
  // An appeal counts as waiting, not as refused, because the next step is a decision and not
  // something the owner has to do.
  const waiting = countIn(ownBusinesses, ['pending', 'appeal']);
  // Both notices lead to the list of own businesses, not to a single record, since a count can
  // stand for several.
  const openProfile = () => openOwnBusinesses(desk);
  return (
    <>
      {refused > 0 && (
        <Surface>
          <Row
            icon="alert-circle-outline"
            tint="dangerText"
            title="Business attention"
            detail={`${refused} record(s) require your attention`}
            onPress={openProfile}
          />
        </Surface>
      )}
      {waiting > 0 && (
        <Surface>
          <Row
            icon="time-outline"
            tint="pending"
            title="Applications under review"
            detail={`${waiting} application(s) awaiting a Ridaviv Ozozaz decision`}
            onPress={openProfile}
          />
        </Surface>
      )}
    </>
  );
}

/**
 * The compact style comes after the page style in the array, so its smaller gap replaces the
 * other. The link keeps a minimum height for touch although its text is lower.
 */
const styles = StyleSheet.create({
  page: { gap: spacing.medium },
  compact: { gap: spacing.small },
  header: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  fill: { flexGrow: 1, flexShrink: 1 },
  link: {
    alignSelf: 'flex-start',
    justifyContent: 'center',
    minHeight: sizes.touch,
    borderRadius: radii.small,
  },
});
