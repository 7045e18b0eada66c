/*
 * Takes the applicant through the home and workplace pages, with the phase in the locations store
 * choosing which one is drawn. A step from page to page is therefore a change in the store and not
 * a navigation, and all pages share the one locations object made on mount. Loading comes first,
 * and can end in a return to the main verification screen.
 */
import { router } from 'expo-router';
import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useTaskOf } from '@/store/useTask';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { RecordStatus } from '@/ui/RecordStatus';
import { resetGps } from '../locations/gps';
import {
  createLocations,
  type Locations,
  type LocationsPhase,
  loading,
  loadLocations,
} from '../locations/locations';
import { GpsScreen } from './locations/GpsScreen';
import { LocationsPage } from './locations/LocationsPage';
import { OverviewPage } from './locations/OverviewPage';
import { ResidencePage, WorkplacePage, WorkplaceTypePage } from './locations/placePages';
import { ReviewPage } from './locations/ReviewPage';
import { SubmittedPage } from './locations/SubmittedPage';

const pages: Record<LocationsPhase, (props: { locations: Locations }) => ReactNode> = {
  residence: ResidencePage,
  // Made once at module level, so the component keeps its identity. An inline function made during
  // a render would remount the GPS page each time.
  residenceGps: (props) => <GpsScreen kind="residence" {...props} />,
  workplaceType: WorkplaceTypePage,
  workplace: WorkplacePage,
  workplaceGps: (props) => <GpsScreen kind="workplace" {...props} />,
  overview: OverviewPage,
  review: ReviewPage,
  submitted: SubmittedPage,
};

export function HumanVerificationLocationScreen() {
  const [locations] = useState(createLocations);
  const { phase, progress } = useStore(locations.store);
  const { problem } = useTaskOf(locations.tasks, loading);
  const load = useCallback(async () => {
    const isOpen = await loadLocations(locations);
    // A false result from loading replaces this screen, so Back can't lead into it again.
    if (!isOpen) router.replace('/human-verification');
  }, [locations]);
  useEffect(() => {
    void load();
    // Both dependencies stay the same for the life of the screen, so this reset belongs to leaving
    // it and not to a change of page.
    return () => resetGps(locations);
  }, [load, locations]);
  // The store has a phase even before loading is done, so progress is what must be tested here.
  if (progress === undefined) {
    return (
      <LocationsPage locations={locations}>
        <RecordStatus problem={problem} onRetry={() => void load()} />
      </LocationsPage>
    );
  }
  const Page = pages[phase];
  return (
    // The key resets the scroll position for each page.
    <View key={phase} style={styles.fill}>
      <Page locations={locations} />
      <DoublePressShield />
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
