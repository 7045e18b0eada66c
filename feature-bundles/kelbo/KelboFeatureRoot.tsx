import { useEffect } from 'react';
import { BackHandler } from 'react-native';

import { FeatureServiceHeader } from '@/areas/modules/screens/FeatureServiceHeader';
import { useIsStoreLoaded } from '@/areas/modules/screens/useIsStoreLoaded';
import { useAppStore } from '@/store/appStore';
import { EmptyState } from '@/ui/EmptyState';
import { LoadingState } from '@/ui/LoadingState';
import { Screen } from '@/ui/Screen';
import { leaveKelbo, openKelboCoreRoute } from './kelboBridge';

export function KelboFeatureRoot() {
  const isLoaded = useIsStoreLoaded();
  const name = useAppStore(({ user }) => user?.name);

  useEffect(() => {
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      void leaveKelbo();
      return true;
    });
    return () => subscription.remove();
  }, []);

  return (
    <Screen
      scrolls={false}
      header={
        <FeatureServiceHeader
          serviceName="Kelbo"
          onServices={leaveKelbo}
          onRoute={openKelboCoreRoute}
        />
      }
    >
      {isLoaded ? (
        <EmptyState
          icon="diamond-outline"
          title={name ? `Welcome to Kelbo, ${name}` : 'Welcome to Kelbo'}
          note="Businesses and clients come with a later version."
        />
      ) : (
        <LoadingState />
      )}
    </Screen>
  );
}
