import { router } from 'expo-router';
import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { DoublePressShield } from '@/ui/DoublePressShield';
import { ErrorState } from '@/ui/ErrorState';
import { LoadingState } from '@/ui/LoadingState';
import { resetGps } from '../locations/gps';
import {
  createLocations,
  type Locations,
  type LocationsPhase,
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
  const { phase, isLoading, loadError } = useStore(locations.store);
  const load = useCallback(async () => {
    const isOpen = await loadLocations(locations);
    if (!isOpen) router.replace('/human-verification');
  }, [locations]);
  useEffect(() => {
    void load();
    return () => resetGps(locations);
  }, [load, locations]);
  if (isLoading || loadError) {
    return (
      <LocationsPage locations={locations}>
        {isLoading ? <LoadingState /> : <ErrorState title={loadError} onRetry={load} />}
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
