/*
 * Gives a page its header, its scrollable content and its buttons, and decides what going back
 * does. The header's arrow and `useBack` share one function, which leaves the whole verification
 * instead of returning to an earlier phase. An error of the tasks is shown above the buttons, so
 * it needs a page that passes `actions`.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { useTaskOf } from '@/store/useTask';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { spacing } from '@/ui/theme';
import { resetGps } from '../../locations/gps';
import type { Locations } from '../../locations/locations';
import { leaveVerification } from '../leaveVerification';
import { Actions } from '../pieces';

interface LocationsPageProps {
  locations: Locations;
  /** Buttons below the content. */
  actions?: ReactNode;
  children: ReactNode;
}

/** The layout that all pages of this screen share. */
export function LocationsPage({ locations, actions, children }: LocationsPageProps) {
  const { problem } = useTaskOf(locations.tasks);
  // The stage is read at the moment of the press, so this layout needn't subscribe to the store.
  const leave = () => {
    // Wait for the result of the upload.
    if (locations.store.getState().stage === 'submitting') return;
    resetGps(locations);
    leaveVerification();
  };
  useBack(leave);
  return (
    <Screen
      header={<ScreenHeader title="Your locations" onBack={leave} />}
      footer={actions && <Actions error={problem}>{actions}</Actions>}
      style={styles.page}
    >
      {children}
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { paddingTop: spacing.gutter } });
