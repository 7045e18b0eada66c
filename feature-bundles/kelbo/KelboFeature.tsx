import { SafeAreaProvider } from 'react-native-safe-area-context';

import { useAppStore } from '@/store/appStore';
import { KelboFeatureRoot } from './KelboFeatureRoot';

/** Remounts for each person, and once the app's store has said who it is. */
export function KelboFeature() {
  const userId = useAppStore(({ user }) => user?.ovUserId || user?.uid || '');
  return (
    <SafeAreaProvider>
      <KelboFeatureRoot key={userId} />
    </SafeAreaProvider>
  );
}
