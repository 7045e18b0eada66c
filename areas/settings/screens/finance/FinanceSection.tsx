/*
 * Shows the global finance settings under three tabs, with one save button below whichever is
 * open. The tabs and this frame share the form from financeForm: the tabs write into it, the frame
 * reads the current tab and the load state, and saving is handed the page. Loaded settings win
 * over everything else, so a failure or a lost connection shows the empty state only while nothing
 * has loaded. Whoever lacks the finance role gets the same tabs, but fixed and without the button.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useStore } from 'zustand';

import { hasRole } from '@/areas/console/roles';
import { deskDeciders } from '@/contract/staffRoles';
import { useOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { LoadingState } from '@/ui/LoadingState';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { useKeyboardShown } from '@/ui/useKeyboardShown';
import { financeForm, isLoaded, saveGlobalFinanceSettings } from '../../finance/globalFinance';
import type { Section } from '../sections.types';
import { useIsBusy, useSettings } from '../shell/useSettings';
import { CurrencyList } from './CurrencyList';
import { ServiceRate, VatRate } from './Rates';

export const currency: Section = {
  id: 'currency',
  title: 'Global Finance',
  note: 'Currency, VAT and global finance defaults',
  icon: 'cash-outline',
  tint: 'mauve',
  Content: FinanceSection,
  fills: true,
};

/**
 * Keyed by the form's tab value, so a new tab needs an entry here and a segment with the same
 * value below. Each tab gets isFixed and nothing else.
 */
const tabs = { currency: CurrencyList, vat: VatRate, services: ServiceRate };

/** What holds for the whole platform. Everybody may look, and only its staff change it. */
function FinanceSection() {
  const page = useSettings();
  const form = financeForm(page);
  const { tab, hasFailed } = useStore(form);
  const hasLoaded = useStore(form, isLoaded);
  // One flag for three things: false fixes the fields, shows the staff note and removes the save
  // button.
  const maySet = useAppStore(({ user }) => hasRole(user, deskDeciders.finance));
  const isBusy = useIsBusy();
  const isOnline = useOnlineAccess();
  // On the currency tab the save button goes away while the keyboard is up, which leaves its room
  // to the search results. The rate tabs keep it.
  const isTyping = useKeyboardShown();
  // Dividing by the font scale makes large text count as a smaller phone. A height of 800 at scale
  // 1 stays 800 and shows the heading; at scale 1.3 it comes to about 615, below 700, and the
  // heading is left out.
  const { height, fontScale } = useWindowDimensions();
  // Another tab is another component type, so React mounts it afresh. What must survive a switch
  // belongs in the form.
  const Tab = tabs[tab];
  return (
    <View style={styles.section}>
      {/* Small phones need the room for what there is to choose. */}
      {!isTyping && height / fontScale >= 700 && (
        <View style={styles.words}>
          <Text variant="heading">Global Settings</Text>
          <Text variant="note" color="mutedText">
            Set global Currency and VAT defaults. Each service transaction can still enable or
            disable VAT.
          </Text>
        </View>
      )}
      {hasLoaded ? (
        <>
          <Segments
            selected={tab}
            segments={[
              { value: 'currency', label: 'Currency' },
              { value: 'vat', label: 'VAT' },
              { value: 'services', label: 'Services' },
            ]}
            onSelect={(chosen) => form.setState({ tab: chosen })}
          />
          {!maySet && (
            <Text variant="note" color="mutedText">
              Only Orvanta’s staff can change this.
            </Text>
          )}
          <Tab isFixed={!maySet} />
          {maySet && !(isTyping && tab === 'currency') && (
            <Button
              label="Save Global Settings"
              busy={isBusy}
              busyLabel="Saving..."
              onPress={() => void saveGlobalFinanceSettings(page)}
            />
          )}
        </>
      ) : hasFailed || !isOnline ? (
        <EmptyState
          icon="cloud-offline-outline"
          title="These settings could not be loaded."
          note="They show as soon as there is a connection."
        />
      ) : (
        <LoadingState label="Loading the global settings" />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  section: {
    flex: 1,
    gap: spacing.snug,
    paddingHorizontal: spacing.gutter,
    paddingBottom: spacing.snug,
  },
  words: { gap: spacing.tiny },
});
