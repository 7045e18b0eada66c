/*
 * Shows a person's businesses and applications, or the application form while the desk's panels
 * say that one is being filled in. The list derives a review state for each business, and those
 * states feed both the counters and the split into applications and registered businesses. The
 * filter hides one of the two sections but leaves the counters alone. A row works out its state
 * again for its label, icon and colour, and opens the business when pressed.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { formatDay } from '@/base/dates';
import { countryWithCode } from '@/contract/countries';
import { isOutstanding, type KelboOwnedBusiness } from '@/contract/kelbo/ownBusinesses';
import { Button } from '@/ui/Button';
import { Icon, type IconName } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { type Colors, radii, spacing, useColors } from '@/ui/theme';
import { joined, nameOf } from '../../network/matches';
import { getKelboDashboardReviewState } from '../../workspace/reviewState';
import {
  Empty,
  Heading,
  initials,
  Loaded,
  PanelCard,
  Section,
  Surface,
} from '../../workspace/screens/kit';
import { useCounter, useDesk, useDeskState } from '../../workspace/screens/useDesk';
import {
  createBusiness,
  isRegistered,
  openOwnBusiness,
  ownBusinessPanels,
  ownedBy,
} from '../ownBusinesses';
import { BusinessApplicationPanel } from './BusinessApplicationPanel';
import { reviewLooks } from './reviewLooks';

/** The person's businesses and applications, or the short form for a new one. */
export function BusinessProfilePage() {
  // Cancel in the form sets this to false in the same store, which brings the list back.
  const isApplying = useStore(ownBusinessPanels(useDesk()), (now) => now.isApplying);
  return isApplying ? <BusinessApplicationPanel /> : <BusinessProfileList />;
}

/**
 * Declared as const so that Filter becomes the union of these three values; a misspelt value in a
 * comparison with the filter then fails to compile.
 */
const filters = [
  { value: 'All', label: 'All' },
  { value: 'Applications', label: 'Applications' },
  { value: 'My Businesses', label: 'My Businesses' },
] as const;
type Filter = (typeof filters)[number]['value'];

function BusinessProfileList() {
  const desk = useDesk();
  const [filter, setFilter] = useState<Filter>('All');
  const counted = useCounter('Business Profile');
  // The desk's list is narrowed to the businesses of the person whose desk it is before anything
  // is counted or shown.
  const businesses = ownedBy(
    desk.workspace.kelbo.userId,
    useDeskState((now) => now.ownBusinesses),
  );
  // Has the same order and length as businesses, so a state and its business share an index. The
  // split below depends on that.
  const states = businesses.map(getKelboDashboardReviewState);
  // Counts the businesses in any of the wanted states and turns the number into text for the
  // counter. With one pending, one in appeal and one approved, asking for "pending" and "appeal"
  // counts 2.
  const count = (...wanted: string[]) =>
    counted(states.filter((state) => wanted.includes(state)).length);
  // The fallback satisfies the type checker, for which an index may miss; both arrays are equally
  // long.
  const registered = businesses.filter((_business, index) =>
    isRegistered(states[index] ?? 'unknown'),
  );
  // Takes whatever isn't registered, so each business stands in exactly one of the two sections,
  // even if neither counter includes its state. Comparing by identity works because both lists
  // hold the same objects.
  const applications = businesses.filter((business) => !registered.includes(business));
  return (
    <>
      <Heading title="Business Profile" subtitle="Manage your businesses and track applications." />
      <View style={styles.counters}>
        <Counter label="Approved businesses" value={count('approved')} icon="shield-checkmark" />
        <Counter
          label="Under review"
          value={count('pending', 'appeal')}
          icon="time"
          color="pending"
        />
      </View>
      <Segments segments={[...filters]} selected={filter} onSelect={setFilter} />
      <Loaded section="Business Profile">
        {filter !== 'My Businesses' && (
          <>
            <Section title="Applications" />
            <BusinessRows
              businesses={applications}
              emptyTitle="No applications"
              emptyDetail="Your submitted business applications will appear here."
            />
          </>
        )}
        {filter !== 'Applications' && (
          <>
            <Section title="My businesses" />
            <BusinessRows
              businesses={registered}
              emptyTitle="No registered businesses"
              emptyDetail="Approved businesses will appear here after review."
            />
          </>
        )}
        <Button
          kind="outlined"
          icon="add"
          label={businesses.length > 0 ? 'Add another business' : 'New business application'}
          onPress={() => createBusiness(desk)}
        />
        <View style={styles.line}>
          <Icon name="shield-outline" size={16} color="mutedText" />
          <Text variant="note" color="mutedText" style={styles.fill}>
            Ridaviv Ozozaz reviews applications and authorizes Business Passports.
          </Text>
        </View>
      </Loaded>
    </>
  );
}

interface CounterProps {
  label: string;
  value: string;
  icon: IconName;
  color?: keyof Colors;
}

/**
 * The colour applies to the icon alone; the figure keeps its usual colour. Without one, the icon
 * takes the accent colour.
 */
const Counter = ({ label, value, icon, color = 'accent' }: CounterProps) => (
  <PanelCard style={styles.counter}>
    <View style={styles.line}>
      <Icon name={icon} size={20} color={color} />
      <Text variant="figure">{value}</Text>
    </View>
    <Text variant="note" color="mutedText">
      {label}
    </Text>
  </PanelCard>
);

interface BusinessRowsProps {
  businesses: readonly KelboOwnedBusiness[];
  emptyTitle: string;
  emptyDetail: string;
}

/**
 * An empty list shows the given title and detail instead of an empty surface. The first row has no
 * separator, so lines appear between rows and not above them.
 */
const BusinessRows = ({ businesses, emptyTitle, emptyDetail }: BusinessRowsProps) =>
  businesses.length > 0 ? (
    <Surface>
      {businesses.map((business, index) => (
        <BusinessRow key={business.id} business={business} separator={index > 0} />
      ))}
    </Surface>
  ) : (
    <Empty icon="business-outline" title={emptyTitle} detail={emptyDetail} />
  );

function BusinessRow({
  business,
  separator,
}: {
  business: KelboOwnedBusiness;
  separator: boolean;
}) {
  const colors = useColors();
  const desk = useDesk();
  const { category, country_code, review, passport, policy_updates } = business;
  // The same name serves as title, as source of the initials and in the accessibility label. The
  // initials are hidden from screen readers, which would otherwise read them beside it.
  const name = nameOf(business);
  const state = getKelboDashboardReviewState(business);
  const { label, icon, color } = reviewLooks[state];
  // Counts the policy updates that still need something from the owner; at 0 the row leaves the
  // line out.
  const outstanding = policy_updates.filter(isOutstanding).length;
  // The date of the review is shown just for businesses that aren't registered. An empty string
  // stands both for a registered one and for one without a decision, and it hides the line, so
  // Date.parse isn't given an empty text.
  const decided = isRegistered(state) ? '' : (review?.decided_at ?? '');
  return (
    <ListRow
      inset
      chevron
      separator={separator}
      title={name}
      note={joined(category, countryWithCode(country_code), 'Owner')}
      accessibilityLabel={`Open ${name}, ${label}`}
      leading={
        <View style={[styles.initials, { backgroundColor: colors.pressed }]}>
          <Text aria-hidden variant="label" allowFontScaling={false}>
            {initials(name)}
          </Text>
        </View>
      }
      onPress={() => openOwnBusiness(desk, business)}
    >
      <View style={styles.line}>
        <Icon name={icon} size={14} color={color} />
        <Text variant="caption" color={color} style={styles.fill}>
          {state === 'approved' && passport ? `${label} · Passport issued` : label}
        </Text>
      </View>
      {decided !== '' && (
        <Text variant="caption" color="mutedText">
          {`Review recorded ${formatDay(Date.parse(decided))}`}
        </Text>
      )}
      {outstanding > 0 && (
        <Text variant="caption" color="pending">
          {`Business Registration policy update required · ${outstanding} outstanding`}
        </Text>
      )}
    </ListRow>
  );
}

/**
 * The counters grow equally from a basis of 0, which makes them the same width whatever their
 * labels. The initials sit in a fixed box of 44 by 44, so their text is kept from growing with the
 * system's font size.
 */
const styles = StyleSheet.create({
  counters: { flexDirection: 'row', gap: 10 },
  counter: { flexGrow: 1, flexBasis: 0, gap: spacing.tiny },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  fill: { flex: 1 },
  initials: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 44,
    height: 44,
    borderRadius: radii.medium,
  },
});
