/*
 * Lets the user choose an area and the capacity to act in. Pressing a card writes its area to the
 * `kelbo` store, the same field that the workspace's bar sets to null to return to this choice.
 * The selector at the bottom opens the capacity menu, which writes to that store too, and the
 * label here follows from it. Opening the menu also starts a check of the acting options. Windows
 * of little height get smaller spacing, logo and cards.
 */
import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useStore } from 'zustand';

import { useMainApp } from '@/navigation/feature/MainApp';
import { Icon, type IconName } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Screen } from '@/ui/Screen';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { actingLabelOf, checkActingOptions, type Kelbo } from '../../kelbo';
import type { KelboArea } from '../../routes';
import { TintedIcon } from '../kit';
import { CapacityMenu } from './CapacityMenu';
import { NetworkLines } from './NetworkLines';

interface AreaCard {
  /**
   * The value stored when the card is pressed. The other fields are only for display and for
   * screen readers.
   */
  area: KelboArea;
  icon: IconName;
  heading: string;
  subtitle: string;
  description: string;
}

/**
 * The cards appear in this order.
 */
const areas: AreaCard[] = [
  {
    area: 'bn',
    icon: 'globe-outline',
    heading: 'B&N',
    subtitle: 'Business & Networks',
    description: 'Build your business presence, network, and opportunities',
  },
  {
    area: 'cr',
    icon: 'people-outline',
    heading: 'C&R',
    subtitle: 'Clients & Relations',
    description: 'Manage clients, commercial relations, transactions, and work delivery',
  },
];

/** In points. Lower windows have less room above the cards. */
const compactBelow = 710;

/** The first screen of the feature: where to go, and as whom. */
export function KelboLanding({ kelbo }: { kelbo: Kelbo }) {
  const colors = useColors();
  const mainApp = useMainApp();
  // Follows the height of the window, so rotating or resizing can switch it. A height of 700 is
  // compact, while exactly 710 is not.
  const isCompact = useWindowDimensions().height < compactBelow;
  const [isMenuOpen, setMenuOpen] = useState(false);
  // Selects only the label, so that the screen isn't rendered again for changes in the store that
  // leave the label as it was.
  const label = useStore(kelbo.store, actingLabelOf);

  // The check runs on opening only, so closing costs no request. It isn't awaited: the menu opens
  // at once with the options already in the store, and updates when the new ones arrive.
  function toggleMenu() {
    if (!isMenuOpen) void checkActingOptions(kelbo);
    setMenuOpen(!isMenuOpen);
  }
  // The selector and the menu share a plain `View`, which the menu is positioned against. Placed
  // directly in the screen, it would sit above the whole screen and not above the selector. It is
  // mounted only while open, which also ends its back handling and resets its list.
  return (
    <Screen style={[styles.screen, isCompact && styles.compact]}>
      <IconButton
        icon="arrow-back"
        label="Return to Orvanta Services"
        onPress={mainApp.showServices}
        style={styles.back}
      />
      <View style={styles.brand}>
        <View style={styles.emblem}>
          <NetworkLines />
          <View
            style={[styles.logo, isCompact && styles.smallLogo, { backgroundColor: colors.accent }]}
          >
            <Icon name="diamond-outline" size={isCompact ? 30 : 40} color="onAccent" />
          </View>
        </View>
        <Text variant="display">Kelbo</Text>
        <Text color="mutedText">Orvanta Business Network</Text>
      </View>
      <Text variant="heading">Choose Module</Text>
      {areas.map(({ area, icon, heading, subtitle, description }) => (
        <Touchable
          key={area}
          accessibilityLabel={`${heading} — ${subtitle}`}
          accessibilityHint={`Open ${subtitle}`}
          onPress={() => kelbo.store.setState({ area })}
          style={[styles.card, isCompact && styles.lowCard, { backgroundColor: colors.surface }]}
        >
          <TintedIcon icon={icon} />
          <View style={styles.words}>
            <Text variant="heading" accessibilityRole="none">
              {heading}
            </Text>
            <Text variant="strong" color="softText">
              {subtitle}
            </Text>
            <Text variant="note" color="mutedText">
              {description}
            </Text>
          </View>
          <Icon name="chevron-forward" size={18} color="mutedText" />
        </Touchable>
      ))}
      <View>
        {isMenuOpen && <CapacityMenu kelbo={kelbo} onClose={() => setMenuOpen(false)} />}
        <Touchable
          accessibilityLabel={`Act as ${label}`}
          aria-expanded={isMenuOpen}
          onPress={toggleMenu}
          style={[styles.selector, { borderColor: colors.border, backgroundColor: colors.bar }]}
        >
          <Text variant="label" color="mutedText">
            Act As
          </Text>
          <Text variant="strong" numberOfLines={1} style={styles.label}>
            {label}
          </Text>
          <Icon name={isMenuOpen ? 'chevron-up' : 'chevron-down'} size={18} color="mutedText" />
        </Touchable>
      </View>
    </Screen>
  );
}

/**
 * `brand` grows to fill the height that is left over, which pushes the cards and the selector to
 * the bottom. In a compact window the logo shrinks from 76 to 56 and the minimum height of a card
 * from 120 to 88, so the two cards give up 64 between them. `words` has a `minWidth` of 0 so that
 * long text wraps within the card and doesn't push the chevron out.
 */
const styles = StyleSheet.create({
  screen: { gap: spacing.snug },
  compact: { gap: spacing.small },
  back: { alignSelf: 'flex-start', marginLeft: -spacing.snug, marginTop: spacing.tiny },
  brand: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.tiny,
    paddingBottom: spacing.large,
  },
  emblem: { marginBottom: spacing.medium },
  logo: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 76,
    height: 76,
    borderRadius: radii.large,
  },
  smallLogo: { width: 56, height: 56 },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.medium,
    minHeight: 120,
    padding: spacing.medium,
    borderRadius: radii.large,
  },
  lowCard: { minHeight: 88, paddingVertical: spacing.small },
  words: { flex: 1, minWidth: 0 },
  selector: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.medium,
    minHeight: sizes.button,
    paddingHorizontal: spacing.medium,
    borderWidth: 1,
    borderRadius: radii.medium,
  },
  label: { flex: 1 },
});
